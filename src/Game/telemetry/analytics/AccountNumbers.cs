using System.Globalization;
using Engine;

namespace OutGame.Analytics;

/// <summary>
/// A number by chance stands for an account in what is written down. Only this device knows whose it is.
/// </summary>
static class AccountNumbers
{
    public const string Parameter = "uid";

    const string Key = "analytics_number_",
        Nobody = "unknown";

    public static AnalyticsParam InPlaceOf(in AnalyticsParam account) =>
        AnalyticsParam.Of(Parameter, Of(account.ToDebugString()));

    static string Of(string uid)
    {
        if (uid is "" or Nobody)
            return uid;
        KeyValueStore store = Game.Of<KeyValueStore>();
        if (store.GetText(Key + uid) is { Length: > 0 } known)
            return known;
        // The game's own chance won't do: with a seed, accounts on different devices would get the same number.
        string number = Random.Shared.NextInt64(1, long.MaxValue).ToString(CultureInfo.InvariantCulture);
        store.SetText(Key + uid, number);
        store.Flush();
        return number;
    }
}
