namespace Server;

/// <summary>
/// A ranking board with one score for each player. A new score can be read from the next request on, like all changes
/// to an account.
/// </summary>
public sealed class Board
{
    readonly string _name;
    readonly Account _account;

    internal Board(string name, Account account) => (_name, _account) = (name, account);

    /// <summary>The score of the player who is calling; null if there is none.</summary>
    public Score? Mine => _account.Entries.FindScore(_name);

    /// <summary>
    /// Replaces the player's score, even if the old one was better. An equal score keeps its time, so that only the
    /// text changes.
    /// </summary>
    public Score Put(long first, long second, string text)
    {
        Score? before = Mine;
        var score = new Score(
            _account.Id,
            first,
            second,
            before is not null && (before.First, before.Second) == (first, second) ? before.AtMs : _account.NowMs,
            text
        );
        _account.Entries.PutScore(_name, score);
        return score;
    }

    /// <summary>
    /// Whether nobody else has exactly this score. The caller can then take it, and nobody else can at the same time.
    /// </summary>
    public bool IsFree(long first, long second) => _account.Entries.IsFree(_name, first, second);

    /// <summary>The rank of a score; 1 is the best.</summary>
    public int PlaceOf(Score score) => _account.Entries.CountAbove(_name, score) + 1;

    /// <param name="from">The first rank to list.</param>
    public IReadOnlyList<Score> List(int from, int count) =>
        _account.Entries.ListScores(_name, from - 1, Math.Max(0, count));
}
