using System.Data.Common;

namespace Server;

/// <summary>Queries that are the same for both databases, and the code that reads their results.</summary>
static class Asked
{
    /// <summary>The score of an account on a board.</summary>
    public const string Score = "select account, first, second, at, text from scores where board = $1 and account = $2";

    /// <summary>
    /// How many other scores on a board are better. The columns are compared one by one because only then can the
    /// database use the index.
    /// </summary>
    public const string CountAbove = """
        select (select count(*) from scores where board = $1 and account <> $2 and first > $3)
            + (select count(*) from scores where board = $1 and account <> $2 and first = $3 and second > $4)
            + (select count(*) from scores
                where board = $1 and account <> $2 and first = $3 and second = $4 and at < $5)
            + (select count(*) from scores where board = $1 and first = $3 and second = $4 and at = $5 and account < $2)
        """;

    /// <summary>
    /// Deletes the oldest texts with an expiry date of an account, so that the remaining ones have about $2 characters
    /// together.
    /// </summary>
    public const string KeepNewest = """
        delete from entries where account = $1 and until < (
            select until from (
                select until,
                    sum(length(name) + length(text)) over (order by until desc rows unbounded preceding) as kept
                from entries where account = $1 and until < 9223372036854775807) newest
            where kept > $2 order by until desc limit 1)
        """;

    /// <summary>
    /// The next accounts that have a text with this name, after a given account and up to a given number. The query
    /// steps from one account to the next, which is twenty times faster than reading all the entries in between.
    /// </summary>
    public const string Accounts = """
        with recursive accounts (account) as (
            select min(account) from entries where account > $1
            union all select (select min(account) from entries where account > accounts.account)
            from accounts where accounts.account is not null)
        select account, text from (
            select account, (select text from entries where account = accounts.account and name = $2) as text
            from accounts) found
        where text is not null limit $3
        """;

    public static List<(string Account, string Text)> ReadAccounts(DbCommand command) =>
        Read(command, static row => (row.GetString(0), row.GetString(1)));

    public static List<Score> ReadScores(DbCommand command) =>
        Read(command, static row => new Score(
            row.GetString(0),
            row.GetInt64(1),
            row.GetInt64(2),
            row.GetInt64(3),
            row.GetString(4)
        ));

    static List<T> Read<T>(DbCommand command, Func<DbDataReader, T> read)
    {
        using DbDataReader row = command.ExecuteReader();
        var found = new List<T>();
        while (row.Read())
            found.Add(read(row));
        return found;
    }
}
