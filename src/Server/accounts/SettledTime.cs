namespace Server;

/// <summary>
/// The moment until which things are over for good. The clock may be ahead, and what is deleted then never comes back.
/// So a moment counts only when the clock had come so far a day ago already, and hasn't gone back since.
/// </summary>
sealed class SettledTime
{
    const long Apart = GameDays.DayMs;

    /// <summary>In milliseconds since 1970.</summary>
    public long settled;

    /// <summary>What the clock said at a look since then, in milliseconds since 1970.</summary>
    public long seen;

    /// <summary>The moment for whoever throws things away. The server keeps it as its own.</summary>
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
