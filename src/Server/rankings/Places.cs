namespace Server;

/// <summary>
/// The ranking as players see it. An empty board would be dull, so invented travellers have places too. For each real
/// player one of them leaves, taken from all over the board so that the scores stay well spread.
/// </summary>
sealed class Places
{
    /// <summary>
    /// How far the next traveller to leave is from the last one. It must have no common factor with the number of
    /// travellers, or some would never leave.
    /// </summary>
    public const int Stride = 49;

    const int FirstToGo = 60;

    readonly Board _board;

    /// <summary>Players and travellers together; null once there are enough players to fill the board.</summary>
    readonly List<Score>? _all;

    /// <param name="travellers">The travellers, the weakest first.</param>
    public Places(Board board, IReadOnlyList<Score> travellers)
    {
        _board = board;
        if (board.List(travellers.Count, 1).Count > 0)
            return;
        IReadOnlyList<Score> players = board.List(1, travellers.Count);
        HashSet<int> gone =
        [
            .. Enumerable.Range(0, players.Count).Select(leaver => (FirstToGo + leaver * Stride) % travellers.Count),
        ];
        _all =
        [
            .. players
                .Concat(travellers.Where((_, number) => !gone.Contains(number)))
                .OrderByDescending(static score => score.First)
                .ThenByDescending(static score => score.Second)
                .ThenBy(static score => score.AtMs)
                .ThenBy(static score => score.Account, StringComparer.Ordinal),
        ];
    }

    /// <summary>The rank of the player who is calling; null without a score.</summary>
    public int? Mine
    {
        get
        {
            if (_board.Mine is not { } mine)
                return null;
            return _all is null ? _board.PlaceOf(mine) : _all.FindIndex(score => score.Account == mine.Account) + 1;
        }
    }

    /// <summary>The scores between two ranks, both included; empty if the last comes before the first.</summary>
    public IReadOnlyList<Score> List(int from, int to) =>
        _all is null ? _board.List(from, to - from + 1) : [.. _all.Skip(from - 1).Take(to - from + 1)];
}
