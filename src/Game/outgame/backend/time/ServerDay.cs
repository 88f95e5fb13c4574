using System.Globalization;
using Engine;

namespace OutGame.Backend;

/// <summary>
/// The server's time, and when its days begin. The server tells both with each answer. The time is known until the game
/// closes; the rule for the days is stored, separately for each server.
/// </summary>
sealed class ServerDay
{
    const string PrefPrefix = "daily_reset_policy:";
    const long LastMs = 253_402_214_400_000,
        DayMs = DailyResetPolicy.DayMs,
        MostLateMs = 3_600_000;

    /// <summary>The address of the server that all of this is about.</summary>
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

    /// <summary>What is known of the server in use. When its address has changed, this starts anew.</summary>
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
        // A late answer must not turn the time back. But none is late by an hour: in that case the server's clock was
        // wrong before, and has been corrected.
        if (IsHeard && NowUtcMs - timeMs < MostLateMs)
            timeMs = Math.Max(timeMs, NowUtcMs);
        // In the last day before the new days begin, that moment can't be moved any more: players would lose a day or
        // get one twice.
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

    /// <summary>
    /// Reads a policy such as "1:0": its revision, and the time from which days begin at midnight UTC.
    /// </summary>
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
