using Dapper;
using Microsoft.Data.Sqlite;

namespace Server;

/// <summary>Copies all accounts from a database file into another database.</summary>
static class MovedAccounts
{
    /// <summary>The name of the entry that marks a move as begun. It is empty once all accounts are copied.</summary>
    const string Moves = "moves";

    const int Together = 64;

    public static async Task<bool> IsEmpty(IAccountStore store) =>
        (await store.List(nameof(AccountProfile), "", 1)).Count == 0;

    /// <summary>Whether a move was interrupted.</summary>
    public static Task<bool> IsUnfinished(IAccountStore store) =>
        store.Change(IAccountStore.ServerItself, static own => own.Find(Moves) is { Length: > 0 });

    /// <summary>
    /// Copies all accounts, and the server's own keys, so that devices and tokens are still recognised. An interrupted
    /// move can be started again.
    /// </summary>
    /// <exception cref="InvalidOperationException">The other database already has accounts.</exception>
    public static async Task Bring(string file, IAccountStore into, Action<string, Exception?> warn)
    {
        if (!await IsUnfinished(into) && !await IsEmpty(into))
            throw new InvalidOperationException("This database has accounts already, and they would be overwritten.");
        // Opens the file once as the server does, which repairs a damaged one and adds missing columns to an old one.
        new SqliteStore(file, TimeSpan.FromSeconds(5), warn).Dispose();
        await Mark("begun");
        await using var from = new SqliteConnection(
            new SqliteConnectionStringBuilder
            {
                DataSource = file,
                Mode = SqliteOpenMode.ReadOnly,
                Pooling = false,
            }.ToString()
        );
        List<Task> waiting = [];
        foreach (
            string account in from.Query<string>("select account from entries union select account from scores")
                .ToList()
        )
        {
            waiting.Add(Copy(account, from, into));
            if (waiting.Count < Together)
                continue;
            await Task.WhenAll(waiting);
            waiting.Clear();
        }
        await Task.WhenAll(waiting);
        await Mark("");

        Task Mark(string text) => into.Change(IAccountStore.ServerItself, own =>
            {
                own.Put(Moves, text);
                return true;
            });
    }

    static Task Copy(string account, SqliteConnection from, IAccountStore into)
    {
        List<(string Name, string Text, long Until)> texts =
        [
            .. from.Query<(string, string, long)>(
                "select name, text, until from entries where account = @account",
                new { account }
            ),
        ];
        List<(string Board, Score Score)> scores =
        [
            .. from.Query<(string Board, long First, long Second, long At, string Text)>(
                    "select board, first, second, at, text from scores where account = @account",
                    new { account }
                )
                .Select(score => (score.Board, new Score(account, score.First, score.Second, score.At, score.Text))),
        ];
        return into.Change(account, entries =>
        {
            foreach ((string name, string text, long until) in texts)
                entries.Put(name, text, until);
            foreach ((string board, Score score) in scores)
                entries.PutScore(board, score);
            return true;
        });
    }
}
