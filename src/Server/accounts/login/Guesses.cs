namespace Server;

/// <summary>
/// Slows down attempts to guess a password. Each attempt is counted before the password is checked, or a thousand at
/// the same moment would all get through. Unknown names are slowed down in the same way, so that nobody can find out
/// which names exist.
/// </summary>
sealed class Guesses(IAccountStore store, TimeProvider clock)
{
    static readonly TimeSpan _firstPause = TimeSpan.FromSeconds(30),
        _longestPause = TimeSpan.FromMinutes(15),
        _forgotten = TimeSpan.FromHours(1);

    /// <param name="free">How many attempts are allowed before the first pause.</param>
    public Task<bool> MayTry(string who, int free) => Change(who, known =>
        {
            DateTimeOffset now = clock.GetUtcNow();
            // A pause that ends later than the longest one can was set while the host's clock was ahead.
            if (now < known.End && known.End <= now + _longestPause)
                return (known, false);
            int wrong = now > known.End + _forgotten ? 1 : known.Wrong + 1;
            return (new(wrong, now + (wrong < free ? TimeSpan.Zero : PauseAfter(wrong - free))), true);
        });

    /// <summary>Forgets the attempt that turned out to be right.</summary>
    /// <param name="all">
    /// Whether earlier wrong attempts are forgotten too. That is right for a name, whose owner has just been proved,
    /// but not for a network address: somebody there may still be guessing the passwords of others.
    /// </param>
    public Task Forgive(string who, bool all) =>
        // The attempt may have been forgotten already, if the hosts' clocks differ.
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
            // Deletes names and addresses as soon as they aren't needed.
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
