namespace Server;

/// <summary>
/// The stored data of one account, for the duration of a change: named texts, and scores on ranking boards.
/// </summary>
interface IEntries
{
    string? Find(string name);

    /// <summary>Stores a text once the work is done. Until then, Find still returns the old one.</summary>
    /// <param name="untilMs">When the text expires, in milliseconds since 1970; left out, never.</param>
    void Put(string name, string text, long untilMs = long.MaxValue);

    /// <summary>
    /// Limits the total length of the texts with an expiry date. The oldest ones are deleted, but none that is stored
    /// by the same work.
    /// </summary>
    void KeepNewest(long length);

    /// <summary>Deletes everything in this account, including its scores.</summary>
    void Clear();

    /// <summary>The account's score on a board. A new score can't be found before the work is done.</summary>
    Score? FindScore(string board);
    void PutScore(string board, Score score);

    /// <summary>
    /// Whether no other account has exactly this score. Other changes that ask about the same score wait until this one
    /// is done, so only one account can take it.
    /// </summary>
    bool IsFree(string board, long first, long second);

    /// <summary>How many other accounts have a better score.</summary>
    int CountAbove(string board, Score score);

    /// <summary>Lists the scores of all accounts, the best first.</summary>
    IReadOnlyList<Score> ListScores(string board, int skip, int count);
}
