using System.Globalization;
using Engine;

namespace OutGame.Backend;

/// <summary>What the server has said about its time and its days. One server's word counts for no other.</summary>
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

    /// <summary>0 when days never become those of UTC.</summary>
    public long StartMs { get; private set; }

    /// <summary>The server has told its time.</summary>
    public bool IsHeard => _serverMs > 0;

    public long NowUtcMs =>
        IsHeard
            ? _serverMs + (long)(Clock.SinceStart - _heardAt).TotalMilliseconds
            : Clock.GetUtcNow().ToUnixTimeMilliseconds();

    static Clock Clock => Game.Current.Clock;

    /// <summary>Of the server that is asked now.</summary>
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

    /// <summary>Policy and time count together, or neither does.</summary>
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
        // Time never runs back. But no answer is hours late: then somebody has set this device's clock forward.
        if (IsHeard && NowUtcMs - timeMs < MostLateMs)
            timeMs = Math.Max(timeMs, NowUtcMs);
        // Nobody may lose a day or get one twice, so a change of days that is this near stays.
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
    static (int Revision, long StartMs)? Parse(string? policy) =>
        policy?.Split(':') is [var first, var second]
        && int.TryParse(first, NumberStyles.None, CultureInfo.InvariantCulture, out int revision)
        && revision > 0
        && long.TryParse(second, NumberStyles.None, CultureInfo.InvariantCulture, out long startMs)
        && startMs <= LastMs
        && startMs % DayMs == 0
            ? (revision, startMs)
            : null;
}
