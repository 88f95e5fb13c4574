using System.Security.Cryptography;
using System.Text;
using Npgsql;

namespace Server;

/// <summary>One account during a change. All that is stored is sent to the database at the end, in one go.</summary>
sealed class PostgresEntries(string account) : IEntries
{
    /// <summary>The longest name that fits into the index, in bytes.</summary>
    const int LongestName = 1000;

    readonly string _account = Known(account);

    // Dictionaries, because the database refuses to write the same entry twice in one statement.
    readonly Dictionary<string, (string Text, long Until)> _texts = [];
    readonly Dictionary<string, Score> _scores = [];

    // The texts that were read in advance; null for names without a text.
    readonly Dictionary<string, string?> _found = [];
    bool _isCleared;
    long? _mostKept;
    NpgsqlConnection _connection = null!; // Set by Open, before any other method is called.

    /// <summary>The query that reads the expected texts.</summary>
    public NpgsqlBatchCommand Open(NpgsqlConnection connection, IReadOnlyList<string> expected)
    {
        _connection = connection;
        _found.Clear();
        foreach (string name in expected)
            _found[Known(name)] = null;
        // This form uses the index for each name. With "name = any", the database would read everything in the account.
        return Part(
            "select name, (select text from entries where account = $1 and name = expected.name) from unnest($2) "
                + "expected (name)",
            _account,
            _found.Keys.ToArray()
        );
    }

    public void Read(NpgsqlDataReader rows)
    {
        while (rows.Read())
            _found[rows.GetString(0)] = rows.IsDBNull(1) ? null : rows.GetString(1);
    }

    public string? Find(string name)
    {
        string known = Known(name);
        return _found.TryGetValue(known, out string? text)
            ? text
            : (string?)Ask("select text from entries where account = $1 and name = $2", _account, known);
    }

    public void Put(string name, string text, long untilMs) => _texts[Known(name)] = (Clean(text), untilMs);

    public void KeepNewest(long length) => _mostKept = length;

    public void Clear()
    {
        _isCleared = true;
        _texts.Clear();
        _scores.Clear();
    }

    public Score? FindScore(string board) => Read(Asked.Score, board, _account) is [var own] ? own : null;

    public void PutScore(string board, Score score) => _scores[board] = score;

    public bool IsFree(string board, long first, long second)
    {
        // Locks the score in a separate statement, so that the next one sees what others have just changed. This can't
        // lead to a deadlock: the accounts themselves are locked already.
        Ask("select pg_advisory_xact_lock(hashtextextended($1, 1))", $"{board}/{first}/{second}");
        return Ask(
            "select exists (select from scores where board = $1 and first = $2 and second = $3 and account <> $4)",
            board,
            first,
            second,
            _account
        )
            is false;
    }

    public int CountAbove(string board, Score score) =>
        // A count is never null.
        (int)(long)Ask(Asked.CountAbove, board, score.Account, score.First, score.Second, score.AtMs)!;

    // Texts are only read for the listed scores. The skipped ones are counted in the index.
    public IReadOnlyList<Score> ListScores(string board, int skip, int count) =>
        Read(
            """
            select account, first, second, at, (select text from scores where board = $1 and account = places.account)
            from (
                select account, first, second, at from scores where board = $1
                order by first desc, second desc, at, account limit $2 offset $3) places
            order by first desc, second desc, at, account
            """,
            board,
            count,
            skip
        );

    public void Write(NpgsqlBatchCommandCollection all)
    {
        if (_isCleared)
        {
            all.Add(Part("delete from entries where account = $1", _account));
            all.Add(Part("delete from scores where account = $1", _account));
        }
        if (_texts.Count > 0)
            all.Add(
                Part(
                    """
                    insert into entries select $1, * from unnest($2, $3, $4)
                    on conflict (account, name) do update set text = excluded.text, until = excluded.until
                    """,
                    _account,
                    _texts.Keys.ToArray(),
                    _texts.Values.Select(static put => put.Text).ToArray(),
                    _texts.Values.Select(static put => put.Until).ToArray()
                )
            );
        if (_mostKept is { } most)
            all.Add(Part(Asked.KeepNewest, _account, most));
        foreach ((string board, Score score) in _scores)
            all.Add(
                Part(
                    """
                    insert into scores values ($1, $2, $3, $4, $5, $6)
                    on conflict (board, account) do update
                    set first = excluded.first, second = excluded.second, at = excluded.at, text = excluded.text
                    """,
                    board,
                    _account,
                    score.First,
                    score.Second,
                    score.AtMs,
                    Clean(score.Text)
                )
            );
    }

    public static NpgsqlCommand Command(NpgsqlConnection connection, string text, params ReadOnlySpan<object> values)
    {
        var command = new NpgsqlCommand(text, connection);
        foreach (object value in values)
            command.Parameters.Add(new() { Value = value });
        return command;
    }

    public static NpgsqlBatchCommand Part(string text, params ReadOnlySpan<object> values)
    {
        var command = new NpgsqlBatchCommand(text);
        foreach (object value in values)
            command.Parameters.Add(new() { Value = value });
        return command;
    }

    /// <summary>
    /// The name under which a text is stored. Long names are shortened, since requests may contain names of any length.
    /// </summary>
    public static string Known(string name) =>
        Encoding.UTF8.GetByteCount(name) <= LongestName
            ? Clean(name)
            : $"{Clean(name[..100])} {Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(name)))}";

    /// <summary>Replaces characters that the database refuses: zeros and incomplete surrogate pairs.</summary>
    static string Clean(string text) =>
        !text.Contains('\0') && text.AsSpan().IndexOfAnyInRange('\uD800', '\uDFFF') < 0
            ? text
            : Encoding.UTF8.GetString(Encoding.UTF8.GetBytes(text)).Replace('\0', '\uFFFD');

    object? Ask(string text, params ReadOnlySpan<object> values)
    {
        using NpgsqlCommand command = Command(_connection, text, values);
        return command.ExecuteScalar();
    }

    List<Score> Read(string text, params ReadOnlySpan<object> values)
    {
        using NpgsqlCommand command = Command(_connection, text, values);
        return Asked.ReadScores(command);
    }
}
