namespace Server;

/// <summary>The named texts of one account.</summary>
interface IEntries
{
    string? Find(string name);

    /// <summary>Keeps a text when the work is done. The work itself won't find it yet.</summary>
    /// <param name="untilMs">When it may be deleted, in milliseconds since 1970; left out, never.</param>
    void Put(string name, string text, long untilMs = long.MaxValue);

    /// <summary>
    /// Of all texts that may be deleted one day, only the newest stay, so many characters of them. A text that is put
    /// by the same work stays too.
    /// </summary>
    void KeepNewest(long length);

    /// <summary>Deletes all of this account, both texts and places on boards.</summary>
    void Clear();

    /// <summary>The score of this account on a board. The work that puts one won't find it yet.</summary>
    Score? FindScore(string board);
    void PutScore(string board, Score score);

    /// <summary>
    /// Whether no other account has exactly this score. Until the work is done nobody else is told the same, so only
    /// one can come there.
    /// </summary>
    bool IsFree(string board, long first, long second);

    /// <summary>How many other accounts stand above that score.</summary>
    int CountAbove(string board, Score score);

    /// <summary>The scores of all accounts, the best first.</summary>
    IReadOnlyList<Score> ListScores(string board, int skip, int count);
}
