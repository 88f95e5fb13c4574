namespace Server;

/// <summary>
/// Until when things are over for good. What is deleted while the clock is ahead never comes back, so only that counts
/// which it said a day ago already, and hasn't taken back since.
/// </summary>
sealed class SettledTime
{
    const long Apart = GameDays.DayMs;

    /// <summary>In milliseconds since 1970.</summary>
    public long settled;

    /// <summary>What the clock said at a look since then, in milliseconds since 1970.</summary>
    public long seen;

    /// <summary>For whoever throws things away. The server keeps it as its own.</summary>
    public static Task<long> Look(Road road) => road.Change(IAccountStore.ServerItself, static server =>
        {
            SettledTime own = server.Get<SettledTime>();
            bool isTakenBack = server.NowMs < own.seen;
            if (isTakenBack || server.NowMs >= own.seen + Apart)
            {
                own.settled = isTakenBack ? Math.Min(own.settled, server.NowMs) : own.seen;
                own.seen = server.NowMs;
            }
            server.Save();
            return own.settled;
        });
}
