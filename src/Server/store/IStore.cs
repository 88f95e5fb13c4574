namespace Server;

/// <summary>Where accounts are kept. Nothing else knows which database that is, nor whether other hosts use it too.</summary>
interface IStore : IDisposable
{
    /// <summary>
    /// Does the work while nobody else, on whatever host, does any for this account. When the task ends, all that it has put is
    /// safe on the disk. If it fails, nothing of it is kept.
    /// </summary>
    Task<T> Change<T>(string account, Func<IEntries, T> work);
}

/// <summary>The named texts of one account.</summary>
interface IEntries
{
    string? Find(string name);

    /// <summary>The work that puts it won't find it yet.</summary>
    void Put(string name, string text);
}
