using Server;
using Xunit;

[assembly: AssemblyFixture(typeof(Databases))]

/// <summary>One database of each kind, for all tests that hold both to the same promises.</summary>
public sealed class Databases : IDisposable
{
    readonly TestFolder _folder = new();
    readonly Lazy<OwnPostgres> _postgres = new(static () => new(waitsForDisk: false));

    public static TheoryData<string> Kinds => ["SQLite", "PostgreSQL"];

    public void Dispose()
    {
        if (_postgres.IsValueCreated)
            _postgres.Value.Dispose();
        _folder.Dispose();
    }

    /// <summary>The file of SQLite, or the connection to PostgreSQL. The other one is null.</summary>
    public (string? File, string? Connection) Find(string kind)
    {
        if (kind == "SQLite")
            return (_folder["accounts.db"], null);
        Assert.SkipWhen(OwnPostgres.Programs is null, "PostgreSQL is not installed.");
        return (null, _postgres.Value.Connection);
    }

    internal IAccountStore Open(string kind)
    {
        // The machine may be busy with other tests.
        var longestWait = TimeSpan.FromMinutes(1);
        (string? file, string? connection) = Find(kind);
        return connection is null
            ? new SqliteStore(file, longestWait, static (text, problem) => Assert.Fail($"{text} {problem}"))
            : new PostgresStore(connection, longestWait);
    }
}
