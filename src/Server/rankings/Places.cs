namespace Server;

/// <summary>
/// Who stands where on a board. Nobody stands there alone: travellers have places too, and for each player who comes
/// one of them goes, from all over the board, so that it keeps its shape.
/// </summary>
sealed class Places
{
    /// <summary>
    /// The step from the traveller who goes to the next. With a common factor in their number some would never go.
    /// </summary>
    public const int Stride = 49;

    const int FirstToGo = 60;

    readonly Board _board;

    /// <summary>All who stand there; null once players fill the board.</summary>
    readonly List<Score>? _all;

    /// <param name="travellers">The weakest first.</param>
    public Places(Board board, IReadOnlyList<Score> travellers)
    {
        _board = board;
        if (board.List(travellers.Count, 1).Count > 0)
            return;
        IReadOnlyList<Score> players = board.List(1, travellers.Count);
        _all =
        [
            .. players
                .Concat(
                    travellers.Where((_, number) => (number * Stride + FirstToGo) % travellers.Count >= players.Count)
                )
                .OrderByDescending(static score => score.First)
                .ThenByDescending(static score => score.Second)
                .ThenBy(static score => score.AtMs)
                .ThenBy(static score => score.Account, StringComparer.Ordinal),
        ];
    }

    /// <summary>The place of the player who asks; null when he has none.</summary>
    public int? Mine
    {
        get
        {
            if (_board.Mine is not { } mine)
                return null;
            return _all is null ? _board.PlaceOf(mine) : _all.FindIndex(score => score.Account == mine.Account) + 1;
        }
    }

    /// <summary>The scores from the first to the last of these places; none when the last comes first.</summary>
    public IReadOnlyList<Score> List(int from, int to) =>
        _all is null ? _board.List(from, to - from + 1) : [.. _all.Skip(from - 1).Take(to - from + 1)];
}
