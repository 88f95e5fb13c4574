using System.Collections.Concurrent;
using System.Text.RegularExpressions;
using Dapper;
using Microsoft.Data.Sqlite;

namespace Server;

/// <summary>
/// All accounts in one file. A single thread makes all changes, and saves all that are waiting in one commit, because
/// waiting for the disk takes most of the time. The lock of the database keeps out other hosts in the meantime.
/// </summary>
sealed class SqliteStore : IAccountStore
{
    /// <summary>
    /// The most changes in one commit. With more, the first of them would have to wait too long for the others.
    /// </summary>
    const int MostTogether = 128;

    const string Tables = """
        pragma journal_mode = wal;
        pragma synchronous = full;
        create table if not exists entries (
            account text not null, name text not null, text text not null,
            until integer not null default 9223372036854775807,
            primary key (account, name)) without rowid;
        create table if not exists scores (
            board text not null, account text not null,
            first integer not null, second integer not null, at integer not null, text text not null,
            primary key (board, account)) without rowid;
        create index if not exists places on scores (board, first desc, second desc, at, account);
        """;

    readonly SqliteConnection _database;

    // Commands are prepared once, since preparing one takes longer than running it.
    readonly SqliteCommand _find,
        _put,
        _findScore,
        _putScore,
        _isFree,
        _countAbove,
        _listScores,
        _list,
        _next,
        _delete,
        _clear,
        _clearScores,
        _keepNewest;
    readonly List<SqliteCommand> _commands = [];
    readonly BlockingCollection<Work> _waiting = [];
    readonly Thread _worker;

    /// <inheritdoc cref="GameServer.AreAccountsLost"/>
    public bool? IsLost { get; }

    /// <inheritdoc cref="DatabaseFile.Open"/>
    public SqliteStore(string? file, TimeSpan longestWait, Action<string, Exception?> warn)
    {
        _database = DatabaseFile.Open(file ?? ":memory:", longestWait, warn, out bool? isLost);
        IsLost = isLost;
        // With these settings, a commit returns only when the data is on disk, so it survives a power cut.
        _database.Execute(Tables);
        AddEnds();
        _find = Prepare("select text from entries where account = @account and name = @name");
        _put = Prepare(
            """
            insert into entries values (@account, @name, @text, @until)
            on conflict do update set text = excluded.text, until = excluded.until
            """
        );
        _findScore = Prepare(Asked.Score);
        _putScore = Prepare("insert or replace into scores values (@board, @account, @first, @second, @at, @text)");
        _isFree = Prepare(
            """
            select not exists (
                select * from scores
                where board = @board and first = @first and second = @second and account <> @account)
            """
        );
        _countAbove = Prepare(Asked.CountAbove);
        // Texts are only read for the listed scores. The skipped ones are counted in the index, which is thirty times
        // faster.
        _listScores = Prepare(
            """
            select account, first, second, at, (
                select text from scores same where same.board = scores.board and same.account = scores.account)
            from scores where board = @board order by first desc, second desc, at, account limit @count offset @skip
            """
        );
        // This query must be fast, since all other changes wait for it.
        _list = Prepare(Asked.Accounts);
        _next = Prepare(
            """
            select account, name, until from entries
            where (account, name) > (@account, @name) order by account, name limit @count
            """
        );
        _delete = Prepare("delete from entries where account = @account and name = @name");
        _clear = Prepare("delete from entries where account = @account");
        _clearScores = Prepare("delete from scores where account = @account");
        _keepNewest = Prepare(Asked.KeepNewest);
        _worker = new Thread(WorkUntilClosed) { Name = "accounts", IsBackground = true };
        _worker.Start();
    }

    public Task<T> Change<T>(
        IReadOnlyList<string> accounts,
        Func<IReadOnlyList<IEntries>, T> work,
        IReadOnlyList<string> expected
    )
    {
        var asked = new Work<T>(accounts, work, expected);
        _waiting.Add(asked);
        return asked.Answer;
    }

    public Task<IReadOnlyList<(string Account, string Text)>> List(string name, string after, int count) =>
        Change<IReadOnlyList<(string, string)>>([], _ => Asked.ReadAccounts(Fill(_list, after, name, count)), []);

    public Task<(string Account, string Name)?> Clean((string Account, string Name) after, int count, long nowMs) =>
        Change<(string, string)?>(
            [],
            _ =>
            {
                var seen = new List<(string Account, string Name, long Until)>();
                using (SqliteDataReader row = Fill(_next, after.Account, after.Name, count).ExecuteReader())
                    while (row.Read())
                        seen.Add((row.GetString(0), row.GetString(1), row.GetInt64(2)));
                foreach ((string Account, string Name, long Until) one in seen.Where(one => one.Until < nowMs))
                    Fill(_delete, one.Account, one.Name).ExecuteNonQuery();
                return seen.Count < count ? null : (seen[^1].Account, seen[^1].Name);
            },
            []
        );

    /// <summary>Closes the store. Changes that are waiting are still made.</summary>
    public void Dispose()
    {
        _waiting.CompleteAdding();
        _worker.Join();
        foreach (SqliteCommand command in _commands)
            command.Dispose();
        _database.Dispose();
        _waiting.Dispose();
    }

    /// <summary>Adds the column for expiry dates to databases that are older than it.</summary>
    void AddEnds()
    {
        // The transaction keeps out other hosts that may be doing the same.
        using SqliteTransaction transaction = _database.BeginTransaction(deferred: false);
        if (
            _database.QueryFirst<long>(
                "select count(*) from pragma_table_info('entries') where name = 'until'",
                transaction: transaction
            ) == 0
        )
            _database.Execute(
                "alter table entries add column until integer not null default 9223372036854775807",
                transaction: transaction
            );
        transaction.Commit();
    }

    SqliteCommand Prepare(string text)
    {
        SqliteCommand command = _database.CreateCommand();
        command.CommandText = text;
        foreach (string name in Regex.Matches(text, @"[@$]\w+").Select(match => match.Value).Distinct())
            command.Parameters.Add(new() { ParameterName = name });
        _commands.Add(command);
        return command;
    }

    /// <summary>
    /// Sets the values of a command's parameters, in the order in which they first appear in its text.
    /// </summary>
    static SqliteCommand Fill(SqliteCommand command, params ReadOnlySpan<object> values)
    {
        for (int i = 0; i < values.Length; i++)
            command.Parameters[i].Value = values[i];
        return command;
    }

    void WorkUntilClosed()
    {
        var together = new List<Work>(MostTogether);
        while (_waiting.TryTake(out Work? next, Timeout.Infinite))
        {
            do together.Add(next);
            while (together.Count < MostTogether && _waiting.TryTake(out next));
            Exception? problem = null;
            try
            {
                Commit(together);
            }
            catch (Exception failure)
            {
                problem = failure;
            }
            // If the database has failed, changes that have arrived in the meantime fail as well. Otherwise each of
            // them would wait just as long.
            if (problem is SqliteException)
                while (_waiting.TryTake(out next))
                    together.Add(next);
            // Answers are only given after the commit, so that they can be relied on.
            foreach (Work work in together)
                work.Tell(problem);
            together.Clear();
        }
    }

    void Commit(List<Work> together)
    {
        // No other host can write from here on, so everything that is read stays true until the commit.
        using SqliteTransaction transaction = _database.BeginTransaction(deferred: false);
        foreach (SqliteCommand command in _commands)
            command.Transaction = transaction;
        foreach (Work work in together)
        {
            Entries[] entries = [.. work.Accounts.Select(account => new Entries(this, account))];
            if (!work.Do(entries))
                continue;
            foreach (Entries changed in entries)
                changed.Write();
        }
        transaction.Commit();
    }

    sealed class Entries(SqliteStore store, string account) : IEntries
    {
        readonly List<(string Name, string Text, long Until)> _put = [];
        readonly List<(string Board, Score Score)> _scores = [];
        bool _isCleared;
        long? _mostKept;

        public string? Find(string name) => (string?)Fill(store._find, account, name).ExecuteScalar();

        public void Put(string name, string text, long untilMs) => _put.Add((name, text, untilMs));

        public void KeepNewest(long length) => _mostKept = length;

        public void Clear()
        {
            _isCleared = true;
            _put.Clear();
            _scores.Clear();
        }

        public Score? FindScore(string board) =>
            Asked.ReadScores(Fill(store._findScore, board, account)) is [var own] ? own : null;

        public void PutScore(string board, Score score) => _scores.Add((board, score));

        // The answer stays true, since there are no other changes at the same time.
        public bool IsFree(string board, long first, long second) =>
            Fill(store._isFree, board, first, second, account).ExecuteScalar() is 1L;

        public int CountAbove(string board, Score score) =>
            (int)
                (long)
                    Fill(store._countAbove, board, score.Account, score.First, score.Second, score.AtMs)
                        .ExecuteScalar()!; // A count is never null.

        public IReadOnlyList<Score> ListScores(string board, int skip, int count) =>
            Asked.ReadScores(Fill(store._listScores, board, count, skip));

        public void Write()
        {
            if (_isCleared)
            {
                Fill(store._clear, account).ExecuteNonQuery();
                Fill(store._clearScores, account).ExecuteNonQuery();
            }
            foreach ((string name, string text, long until) in _put)
                Fill(store._put, account, name, text, until).ExecuteNonQuery();
            if (_mostKept is { } most)
                Fill(store._keepNewest, account, most).ExecuteNonQuery();
            foreach ((string board, Score score) in _scores)
                Fill(store._putScore, board, account, score.First, score.Second, score.AtMs, score.Text)
                    .ExecuteNonQuery();
        }
    }
}
