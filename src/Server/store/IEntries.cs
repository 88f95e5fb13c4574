namespace Server;

/// <summary>The named texts of one account.</summary>
interface IEntries
{
    string? Find(string name);

    /// <summary>The work that puts it won't find it yet.</summary>
    /// <param name="untilMs">When it may be deleted, in milliseconds since 1970; left out, never.</param>
    void Put(string name, string text, long untilMs = long.MaxValue);

    /// <summary>
    /// Of all texts that may be deleted one day only the newest stay, so many characters of them. What is put together
    /// with it stays too.
    /// </summary>
    void KeepNewest(long length);

    /// <summary>Nothing of this account is left, neither texts nor places on boards.</summary>
    void Clear();

    /// <summary>What this account has on a board. The work that puts it won't find it yet.</summary>
    Score? FindScore(string board);
    void PutScore(string board, Score score);

    /// <summary>
    /// Whether no other account has reached exactly this. Until the work is done nobody else learns the same of it, so
    /// only one can come there.
    /// </summary>
    bool IsFree(string board, long first, long second);

    /// <summary>How many other accounts stand above that score.</summary>
    int CountAbove(string board, Score score);

    /// <summary>Those of all accounts, the best first.</summary>
    IReadOnlyList<Score> ListScores(string board, int skip, int count);
}
