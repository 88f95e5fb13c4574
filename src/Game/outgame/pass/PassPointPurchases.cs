using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static PassService;

/// <summary>
/// Buys points for a pass. The key of each purchase is stored before it is sent. If the answer is lost, the next try
/// uses the same key, and the server takes the price only once. An answer deletes the key, and so does a pass that
/// turns out to have more points than before.
/// </summary>
static class PassPointPurchases
{
    static KeyValueStore Kept => Game.Of<KeyValueStore>();

    public static async Task<ServerAnswer<PassAddExpResponse>> Buy(string passId, int points)
    {
        string place = PlaceOf(passId);
        ServerAnswer<PassAddExpResponse> answer = await BackendClient.Pay(
            new PassAddExpRequest
            {
                passId = passId,
                points = points,
                // Without a key the disk has refused, and nothing is sent.
                idempotencyKey = FindKey(place, points) ?? Write(place, passId, points) ?? "",
                appVersion = Application.Version,
            },
            BackendClients.Pass.AddExpAsync
        );
        if (answer.Said is not null)
            Forget(place);
        if (answer.Granted is not { } granted)
            return answer;
        ApplyPassExpToAllCaches(points);
        await UserCurrencyManager.Instance.Currencies.TakeBalance(
            ItemIDType.StarGem,
            granted.newStarGem,
            answer.Asked,
            granted.idempotent
        );
        return answer;
    }

    /// <summary>Whether so many points were asked for before, and nobody knows what came of it.</summary>
    public static bool IsUnheard(string passId, int points) => FindKey(PlaceOf(passId), points) is not null;

    /// <param name="fresh">
    /// The pass as the server has just told it. If it has more points than before the last try, that purchase has
    /// succeeded.
    /// </param>
    public static void Hear(BattlePassDetail fresh)
    {
        string place = PlaceOf(fresh.passId);
        if (fresh.currentPassXp > Kept.GetInt(FromOf(place), int.MaxValue))
            Forget(place);
    }

    /// <summary>The key of the purchase that still has no answer, if it was for the same number of points.</summary>
    static string? FindKey(string place, int points)
    {
        string written = Kept.GetText(place);
        int end = written.LastIndexOf('|');
        return
            end > 0
            && int.TryParse(written[(end + 1)..], CultureInfo.InvariantCulture, out int meant)
            && meant == points
            ? written[..end]
            : null;
    }

    /// <returns>The key of a new purchase; null when the disk refuses it, and then nothing may be bought.</returns>
    static string? Write(string place, string passId, int points)
    {
        string key = $"pass_add_exp:{passId}:{Guid.NewGuid():N}";
        Kept.SetText(place, string.Create(CultureInfo.InvariantCulture, $"{key}|{points}"));
        if (TryGetCachedBattlePassDetail(passId, out BattlePassDetail? known))
            Kept.SetInt(FromOf(place), known.currentPassXp);
        else
            Kept.Delete(FromOf(place));
        if (Kept.Flush())
            return key;
        Forget(place);
        return null;
    }

    static void Forget(string place)
    {
        Kept.Delete(place);
        Kept.Delete(FromOf(place));
        Kept.Flush();
    }

    static string PlaceOf(string passId) =>
        $"pass_addexp_pending:{(AuthRuntimeContext.Uid is { Length: > 0 } uid ? uid : "anon")}:{passId}";

    /// <summary>Where the points are stored that the pass had before the purchase.</summary>
    static string FromOf(string place) => place + ":from";
}
