namespace Server;

/// <summary>Where accounts are kept. Nothing else knows which database that is, nor whether other hosts use it too.</summary>
interface IStore : IDisposable
{
    /// <summary>
    /// Does the work while nobody else, on whatever host, does any for this account. When the task ends, all that it has put is
    /// safe on the disk. If it fails, nothing of it is kept.
    /// </summary>
    Task<T> Change<T>(string account, Func<IEntries, T> work);

    /// <summary>The same for two accounts at once. In which order they are named makes no difference.</summary>
    Task<T> Change<T>(string account, string other, Func<IEntries, IEntries, T> work);

    /// <summary>The next accounts that have a text of that name, with it. Whoever wants to change one looks again inside <see cref="Change{T}(string, Func{IEntries, T})"/>.</summary>
    /// <param name="after">The last one of those before; empty for the first.</param>
    Task<IReadOnlyList<(string Account, string Text)>> List(string name, string after, int count);
}

/// <summary>The named texts of one account.</summary>
interface IEntries
{
    string? Find(string name);

    /// <summary>The work that puts it won't find it yet.</summary>
    void Put(string name, string text);

    /// <summary>Nothing of this account is left, neither texts nor places on boards.</summary>
    void Clear();

    /// <summary>What this account has on a board. As above, the work that puts it won't find it yet.</summary>
    Score? FindScore(string board);
    void PutScore(string board, Score score);

    /// <summary>How many other accounts stand above that score.</summary>
    int CountAbove(string board, Score score);

    /// <summary>Those of all accounts, the best first.</summary>
    IReadOnlyList<Score> ListScores(string board, int skip, int count);
}
