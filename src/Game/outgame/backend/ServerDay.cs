using System.Globalization;
using Engine;

namespace OutGame.Backend;

/// <summary>What a server has said about its time and its days. Another server may say something else.</summary>
sealed class ServerDay
{
    const string PrefPrefix = "daily_reset_policy:";
    const long LastMs = 253_402_214_400_000,
        DayMs = DailyResetPolicy.DayMs,
        MostLateMs = 3_600_000;

    string? _scope;
    long _serverMs;
    TimeSpan _heardAt;

    /// <summary>0 while the server has said nothing about its days.</summary>
    public int Revision { get; private set; }

    /// <summary>The time from which days begin at midnight of UTC; 0 for never.</summary>
    public long StartMs { get; private set; }

    /// <summary>The server has told its time.</summary>
    public bool IsHeard => _serverMs > 0;

    public long NowUtcMs =>
        IsHeard
            ? _serverMs + (long)(Clock.SinceStart - _heardAt).TotalMilliseconds
            : Clock.GetUtcNow().ToUnixTimeMilliseconds();

    static Clock Clock => Game.Current.Clock;

    /// <summary>What the server says that is asked now.</summary>
    public static ServerDay Current
    {
        get
        {
            ServerDay day = Game.Own<ServerDay>();
            string scope = BackendEndpoints.FunctionsBaseUrl;
            if (day._scope == scope)
                return day;
            day._scope = scope;
            day._serverMs = 0;
            (day.Revision, day.StartMs) = Parse(Game.Of<KeyValueStore>().GetText(PrefPrefix + scope)) ?? (0, 0);
            return day;
        }
    }

    /// <summary>Takes policy and time together: when one of them can't be used, neither is.</summary>
    public void Hear(string? policy, string? serverTime, string requestUrl)
    {
        if (
            !requestUrl.StartsWith(_scope + "/", StringComparison.Ordinal)
            || policy is null
            || Parse(policy) is not var (revision, startMs)
            || !long.TryParse(serverTime, NumberStyles.None, CultureInfo.InvariantCulture, out long timeMs)
            || timeMs is < 1 or > LastMs
        )
            return;
        bool isOfSameRevision = revision == Revision;
        if (revision < Revision || (isOfSameRevision && startMs != StartMs))
            return;
        // Time never runs back, unless by hours: no answer is that late, so this device's clock was set forward.
        if (IsHeard && NowUtcMs - timeMs < MostLateMs)
            timeMs = Math.Max(timeMs, NowUtcMs);
        // A change of days that is so near stays, or players would lose a day or get one twice.
        if (StartMs >= 1 && timeMs >= StartMs - DayMs && startMs != StartMs)
            return;
        if (revision > Revision)
        {
            Revision = revision;
            StartMs = startMs;
            KeyValueStore store = Game.Of<KeyValueStore>();
            store.SetText(PrefPrefix + _scope, policy);
            store.Flush();
        }
        _serverMs = timeMs;
        _heardAt = Clock.SinceStart;
    }

    /// <summary>"1:0": the number of the policy, and the first midnight that counts by UTC.</summary>
    static (int Revision, long StartMs)? Parse(string policy) =>
        policy.Split(':') is [var first, var second]
        && int.TryParse(first, NumberStyles.None, CultureInfo.InvariantCulture, out int revision)
        && revision > 0
        && long.TryParse(second, NumberStyles.None, CultureInfo.InvariantCulture, out long startMs)
        && startMs <= LastMs
        && startMs % DayMs == 0
            ? (revision, startMs)
            : null;
}
