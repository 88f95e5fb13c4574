using Npgsql;

namespace Server;

/// <summary>
/// All accounts in a PostgreSQL database that several hosts share. Only changes of the same account wait for each
/// other; all others go side by side, each on a connection of its own, and share the disk's work.
/// </summary>
sealed class PostgresStore : IAccountStore
{
    const int Connections = 16;

    const string Tables = """
        create table entries (
            account text collate "C" not null, name text collate "C" not null,
            text text not null, until bigint not null,
            primary key (account, name));
        create table scores (
            board text collate "C" not null, account text collate "C" not null,
            first bigint not null, second bigint not null, at bigint not null, text text not null,
            primary key (board, account));
        create index places on scores (board, first desc, second desc, at, account);
        """;

    readonly NpgsqlDataSource _source;
    readonly TimeSpan _longestWait;
    readonly OneByOne _asked = new();
    readonly Thread[] _workers;

    /// <param name="connection">How to reach the database.</param>
    /// <param name="longestWait">
    /// How long to wait for a database that doesn't answer, or for an account that another host doesn't let go.
    /// </param>
    public PostgresStore(string connection, TimeSpan longestWait)
    {
        _longestWait = longestWait;
        // The driver counts whole seconds, and 0 would be for ever.
        int seconds = Math.Max(1, (int)longestWait.TotalSeconds);
        var settings = new NpgsqlConnectionStringBuilder(connection)
        {
            Timeout = seconds,
            CommandTimeout = seconds + 1,
            MaxAutoPrepare = 20,
            AutoPrepareMinUsages = 2,
            // Nothing here changes what a connection was opened with.
            NoResetOnClose = true,
        };
        // A host that freezes in a change loses it after 3 s, so whoever waits for the same account gets it before his
        // own time is over.
        settings.Options +=
            " -c synchronous_commit=on -c idle_in_transaction_session_timeout=3s"
            + $" -c lock_timeout={(int)longestWait.TotalMilliseconds}";
        _source = NpgsqlDataSource.Create(settings);
        MakeTables();
        _workers =
        [
            .. Enumerable
                .Range(1, Connections)
                .Select(number => new Thread(WorkUntilClosed) { Name = $"accounts {number}", IsBackground = true }),
        ];
        foreach (Thread worker in _workers)
            worker.Start();
    }

    public Task<T> Change<T>(
        IReadOnlyList<string> accounts,
        Func<IReadOnlyList<IEntries>, T> work,
        IReadOnlyList<string> expected
    )
    {
        var asked = new Work<T>(accounts, work, expected);
        _asked.Add(asked);
        return asked.Answer;
    }

    // Nothing here is async: the driver's types in its state would be loaded by every server that looks for its
    // functions.
    public Task<IReadOnlyList<(string Account, string Text)>> List(string name, string after, int count) =>
        Task.Run<IReadOnlyList<(string, string)>>(() =>
        {
            using NpgsqlConnection connection = _source.OpenConnection();
            using NpgsqlCommand list = PostgresEntries.Command(connection, Asked.Accounts, after, name, count);
            return Asked.ReadAccounts(list);
        });

    public Task<(string Account, string Name)?> Clean((string Account, string Name) after, int count, long nowMs) =>
        Task.Run<(string, string)?>(() =>
        {
            using NpgsqlConnection connection = _source.OpenConnection();
            // A text that is put anew meanwhile stays.
            using NpgsqlCommand clean = PostgresEntries.Command(
                connection,
                """
                with seen as materialized (
                        select account, name, until from entries
                        where (account, name) > ($1, $2) order by account, name limit $3),
                    gone as (
                        delete from entries using seen
                        where seen.until < $4
                            and entries.account = seen.account and entries.name = seen.name and entries.until < $4)
                select account, name from seen order by account, name offset $3 - 1
                """,
                after.Account,
                after.Name,
                count,
                nowMs
            );
            using NpgsqlDataReader row = clean.ExecuteReader();
            return row.Read() ? (row.GetString(0), row.GetString(1)) : null;
        });

    /// <summary>Ends the store. Changes that wait are still made.</summary>
    public void Dispose()
    {
        _asked.Close();
        foreach (Thread worker in _workers)
            worker.Join();
        _asked.Dispose();
        _source.Dispose();
    }

    void MakeTables()
    {
        // Hosts that start together would otherwise both make them, and one would fail. The work is never done: it only
        // names the account to lock.
        using NpgsqlConnection connection = Begin(
            new Work<bool>([IAccountStore.ServerItself], static _ => true, []),
            []
        );
        using NpgsqlCommand find = PostgresEntries.Command(connection, "select to_regclass('scores') is not null"),
            make = new(Tables, connection);
        // The tables are looked for first: making an index "if not exists" waits for all who write, and everybody else
        // waits behind it.
        if (find.ExecuteScalar() is false)
            make.ExecuteNonQuery();
        End(connection, []);
    }

    void WorkUntilClosed()
    {
        foreach (Work work in _asked.Ready)
        {
            Exception? problem = null;
            try
            {
                Do(work);
            }
            catch (Exception failure)
            {
                problem = failure;
            }
            _asked.End(work);
            work.Tell(problem);
        }
    }

    void Do(Work work)
    {
        // When the connection closes in the middle, the database forgets all of the change. If that happens at the end,
        // nobody knows whether it counted: games ask again with the same key.
        PostgresEntries[] entries = [.. work.Accounts.Select(static account => new PostgresEntries(account))];
        using NpgsqlConnection connection = Begin(work, entries);
        if (work.Do(entries))
            End(connection, entries);
    }

    /// <summary>
    /// Begins a change. When it returns, all these accounts are ours until the end. Nothing has been done before, so a
    /// connection that broke since its last use is no reason to refuse anybody.
    /// </summary>
    NpgsqlConnection Begin(Work work, IReadOnlyList<PostgresEntries> entries)
    {
        Exception? last = null;
        while (true)
        {
            // Each try may take as long again, and many others may be waiting behind this one.
            if (work.Waited > _longestWait)
                throw new StoreUnavailableException(
                    last ?? new TimeoutException("The database didn't answer in time.")
                );
            NpgsqlConnection? connection = null;
            try
            {
                connection = _source.OpenConnection();
                LockAndRead(connection, work, entries);
                return connection;
            }
            // A wrong password stays wrong, and so does the name of a database.
            catch (NpgsqlException problem)
                when (work.Waited < _longestWait && problem.SqlState?[..2] is not ("28" or "3D"))
            {
                last = problem;
                connection?.Dispose();
                Thread.Sleep(50);
            }
            catch
            {
                connection?.Dispose();
                throw;
            }
        }
    }

    static void LockAndRead(NpgsqlConnection connection, Work work, IReadOnlyList<PostgresEntries> entries)
    {
        using var begin = new NpgsqlBatch(connection);
        begin.BatchCommands.Add(new("begin isolation level read committed"));
        // All changes lock in the same order, or two could wait for each other. What is read by the same statement
        // would be what was true before the wait.
        foreach (string account in work.Accounts.Order(StringComparer.Ordinal))
            begin.BatchCommands.Add(
                PostgresEntries.Part(
                    "select pg_advisory_xact_lock(hashtextextended($1, 0))",
                    PostgresEntries.Known(account)
                )
            );
        foreach (PostgresEntries one in entries)
            begin.BatchCommands.Add(one.Open(connection, work.Expected));
        using NpgsqlDataReader answer = begin.ExecuteReader();
        foreach (string _ in work.Accounts)
            answer.NextResult();
        foreach (PostgresEntries one in entries)
        {
            one.Read(answer);
            answer.NextResult();
        }
    }

    static void End(NpgsqlConnection connection, IReadOnlyList<PostgresEntries> changed)
    {
        using var end = new NpgsqlBatch(connection);
        foreach (PostgresEntries entries in changed)
            entries.Write(end.BatchCommands);
        end.BatchCommands.Add(new("commit"));
        end.ExecuteNonQuery();
    }
}
