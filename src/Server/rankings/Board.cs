namespace Server;

/// <summary>
/// Where all players stand who have a score there. What a function puts can be seen from the next request on, as with
/// all that it changes.
/// </summary>
public sealed class Board
{
    readonly string _name;
    readonly Account _account;

    internal Board(string name, Account account) => (_name, _account) = (name, account);

    /// <summary>The score of the player who asks; null when he has none.</summary>
    public Score? Mine => _account.Entries.FindScore(_name);

    /// <summary>
    /// Replaces the player's score, also if that was better. Who only changes his name keeps the time at which he came
    /// there.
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

    /// <summary>Whether nobody else has exactly this score. Whoever is told so and puts it is the only one.</summary>
    public bool IsFree(long first, long second) => _account.Entries.IsFree(_name, first, second);

    /// <summary>The place of a score; 1 is the best.</summary>
    public int PlaceOf(Score score) => _account.Entries.CountAbove(_name, score) + 1;

    /// <param name="from">The first place that is wanted.</param>
    public IReadOnlyList<Score> List(int from, int count) =>
        _account.Entries.ListScores(_name, from - 1, Math.Max(0, count));
}
