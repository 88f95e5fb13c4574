namespace Server;

/// <summary>
/// The time that is safe to use for deleting things for good. The host's clock may be ahead by mistake, and what was
/// deleted can't be restored. So this follows a day behind: a time counts only if the clock had already reached it a
/// day ago and hasn't been set back since.
/// </summary>
sealed class SettledTime
{
    const long Apart = GameDays.DayMs;

    /// <summary>In milliseconds since 1970.</summary>
    public long settled;

    /// <summary>What the clock showed when it was last noted, in milliseconds since 1970.</summary>
    public long seen;

    /// <summary>
    /// Notes the current time if a day has passed, and returns the safe time. Both are stored for the server as a
    /// whole.
    /// </summary>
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
