namespace Server;

/// <summary>
/// Slows down who guesses. A try counts before it is looked at, or a thousand at once would all be let through. Names
/// that nobody has are slowed down like others: a difference would tell which ones exist.
/// </summary>
sealed class Guesses(IAccountStore store, TimeProvider clock)
{
    static readonly TimeSpan _firstPause = TimeSpan.FromSeconds(30),
        _longestPause = TimeSpan.FromMinutes(15),
        _forgotten = TimeSpan.FromHours(1);

    /// <param name="free">How many tries are looked at before the first pause.</param>
    public Task<bool> MayTry(string who, int free) => Change(who, known =>
        {
            DateTimeOffset now = clock.GetUtcNow();
            // A longer pause was begun by a clock that was ahead.
            if (now < known.End && known.End <= now + _longestPause)
                return (known, false);
            int wrong = now > known.End + _forgotten ? 1 : known.Wrong + 1;
            return (new(wrong, now + (wrong < free ? TimeSpan.Zero : PauseAfter(wrong - free))), true);
        });

    /// <summary>Takes back the try that was right.</summary>
    /// <param name="all">
    /// Whether all tries are forgiven: who owns a name has proved it, but who has an address may still be guessing at
    /// others.
    /// </param>
    public Task Forgive(string who, bool all) =>
        Change(who, known => (new(all ? 0 : Math.Max(known.Wrong - 1, 0), clock.GetUtcNow()), true));

    /// <summary>Each pause is twice as long as the one before.</summary>
    static TimeSpan PauseAfter(int pauses)
    {
        double times = Math.Min(Math.Pow(2, pauses), _longestPause / _firstPause);
        return _firstPause * times;
    }

    Task<bool> Change(string who, Func<Known, (Known, bool)> work) => store.Change("guesses:" + who, entries =>
        {
            Known before = entries.Find("known")?.Split(' ') is [var wrong, var end]
                ? new(int.Parse(wrong), DateTimeOffset.FromUnixTimeMilliseconds(long.Parse(end)))
                : default;
            (Known after, bool answer) = work(before);
            // Neither an address nor a name is kept for longer than it has to be.
            if (after.Wrong == 0)
                entries.Clear();
            else if (after != before)
                entries.Put(
                    "known",
                    $"{after.Wrong} {after.End.ToUnixTimeMilliseconds()}",
                    (after.End + _forgotten).ToUnixTimeMilliseconds()
                );
            return answer;
        });

    readonly record struct Known(int Wrong, DateTimeOffset End);
}
