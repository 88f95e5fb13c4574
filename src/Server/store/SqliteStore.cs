using System.Collections.Concurrent;
using Dapper;
using Microsoft.Data.Sqlite;

namespace Server;

/// <summary>
/// All accounts in one file. One thread does all work, and all that waits at a time shares a commit: waiting for the disk is
/// what takes long. The database's own lock keeps other hosts out meanwhile.
/// </summary>
sealed class SqliteStore : IStore
{
    /// <summary>So that the first of them needn't wait for too many others.</summary>
    const int MostTogether = 128;

    readonly SqliteConnection _database;
    readonly BlockingCollection<Work> _waiting = [];
    readonly Thread _worker;

    public SqliteStore(string? file, Action<string, Exception?> warn)
    {
        _database = DatabaseFile.Open(file ?? ":memory:", warn);
        // A commit returns when the disk has it, so what was answered outlives a power cut.
        _database.Execute("""
            pragma journal_mode = wal;
            pragma synchronous = full;
            create table if not exists entries (account text not null, name text not null, text text not null, primary key (account, name)) without rowid;
            """);
        _worker = new Thread(WorkUntilClosed) { Name = "accounts", IsBackground = true };
        _worker.Start();
    }

    public Task<T> Change<T>(string account, Func<IEntries, T> work)
    {
        var asked = new Work<T>(account, work);
        _waiting.Add(asked);
        return asked.Answer;
    }

    /// <summary>What waits is still done.</summary>
    public void Dispose()
    {
        _waiting.CompleteAdding();
        _worker.Join();
        _database.Dispose();
        _waiting.Dispose();
    }

    void WorkUntilClosed()
    {
        var together = new List<Work>(MostTogether);
        while (_waiting.TryTake(out Work? next, Timeout.Infinite))
        {
            do together.Add(next);
            while (together.Count < MostTogether && _waiting.TryTake(out next));
            Exception? problem = null;
            try { Commit(together); }
            catch (Exception failure) { problem = failure; }
            // Only now: whoever was answered may count on it.
            foreach (Work work in together) work.Tell(problem);
            together.Clear();
        }
    }

    void Commit(List<Work> together)
    {
        // From its beginning nobody else can write, so all that is read here is still true at the commit.
        using SqliteTransaction transaction = _database.BeginTransaction(deferred: false);
        foreach (Work work in together)
        {
            var entries = new Entries(_database, transaction, work.Account);
            if (work.Do(entries)) entries.Write();
        }
        transaction.Commit();
    }

    sealed class Entries(SqliteConnection database, SqliteTransaction transaction, string account) : IEntries
    {
        readonly List<(string Name, string Text)> _put = [];

        public string? Find(string name) =>
            database.QueryFirstOrDefault<string>("select text from entries where account = @account and name = @name", new { account, name }, transaction);

        public void Put(string name, string text) => _put.Add((name, text));

        public void Write()
        {
            foreach ((string name, string text) in _put)
                database.Execute("insert into entries values (@account, @name, @text) on conflict do update set text = excluded.text", new { account, name, text }, transaction);
        }
    }

    abstract class Work(string account)
    {
        public string Account => account;

        /// <summary>False when it failed. That is its own affair, and no reason to lose what the others did.</summary>
        public abstract bool Do(IEntries entries);

        public abstract void Tell(Exception? problem);
    }

    sealed class Work<T>(string account, Func<IEntries, T> work) : Work(account)
    {
        readonly TaskCompletionSource<T> _answer = new(TaskCreationOptions.RunContinuationsAsynchronously);
        T? _result;
        Exception? _failure;

        public Task<T> Answer => _answer.Task;

        public override bool Do(IEntries entries)
        {
            try { _result = work(entries); }
            catch (Exception failure) { _failure = failure; }
            return _failure is null;
        }

        public override void Tell(Exception? problem)
        {
            if ((_failure ?? problem) is { } failure) _answer.SetException(failure);
            else _answer.SetResult(_result!); // Without a failure the work has given it.
        }
    }
}
