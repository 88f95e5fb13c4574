using Npgsql;

namespace Server;

/// <summary>
/// All accounts in a PostgreSQL database that several hosts can share. Changes to the same account are made one after
/// the other. All others run in parallel, each on a connection of its own.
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

    /// <param name="connection">The connection string.</param>
    /// <param name="longestWait">
    /// How long to wait for the database to answer, or for another host to release an account.
    /// </param>
    public PostgresStore(string connection, TimeSpan longestWait)
    {
        _longestWait = longestWait;
        // The driver's timeouts are in whole seconds, and 0 would mean no limit.
        int seconds = Math.Max(1, (int)longestWait.TotalSeconds);
        var settings = new NpgsqlConnectionStringBuilder(connection)
        {
            Timeout = seconds,
            CommandTimeout = seconds + 1,
            MaxAutoPrepare = 20,
            AutoPrepareMinUsages = 2,
            // Nothing here changes the settings of a connection, so there is nothing to reset.
            NoResetOnClose = true,
        };
        // If another host freezes during a change, the database cancels it after 3 s. Others who wait for the same
        // account then still get it in time.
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

    // These methods aren't async, because their state would hold types of the driver. Those would then be loaded at
    // each start, when the server searches its classes for functions.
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
            // A text that was stored again in the meantime isn't deleted.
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

    /// <summary>Closes the store. Changes that are waiting are still made.</summary>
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
        // Two hosts that start at the same time must not both create the tables, so the server's own account is locked
        // meanwhile. The work itself is never done; it only names the account to lock.
        using NpgsqlConnection connection = Begin(
            new Work<bool>([IAccountStore.ServerItself], static _ => true, []),
            []
        );
        using NpgsqlCommand find = PostgresEntries.Command(connection, "select to_regclass('scores') is not null"),
            make = new(Tables, connection);
        // Checks whether the tables exist first. "create index if not exists" would wait for all running changes, and
        // all others would wait behind it.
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
        // If the connection breaks during a change, the database discards all of it. If it breaks during the commit,
        // nobody knows whether it was saved; games then repeat the request with the same key.
        PostgresEntries[] entries = [.. work.Accounts.Select(static account => new PostgresEntries(account))];
        using NpgsqlConnection connection = Begin(work, entries);
        // If the work fails, closing the connection is enough: the driver then rolls back the open transaction.
        if (work.Do(entries))
            End(connection, entries);
    }

    /// <summary>
    /// Opens a connection and locks the accounts of a change. Nothing has been changed at this point, so if the
    /// connection turns out to be broken, it can simply try again.
    /// </summary>
    NpgsqlConnection Begin(Work work, IReadOnlyList<PostgresEntries> entries)
    {
        Exception? last = null;
        while (true)
        {
            // Gives up in time: each try may take long, and other changes may be waiting behind this one.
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
            // Trying again doesn't help if the password or the name of the database is wrong.
            catch (NpgsqlException problem) when (problem.SqlState?[..2] is not ("28" or "3D"))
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
        // All changes lock their accounts in the same order, to avoid deadlocks. Reading is a separate statement: in
        // the same one, it would return the state from before the wait for the lock.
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
