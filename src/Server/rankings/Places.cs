namespace Server;

/// <summary>
/// Who stands where on a board. Nobody stands there alone: travellers have places too, and for each player who comes one of them
/// goes, from all over the board, so that it keeps its shape.
/// </summary>
sealed class Places
{
    // No common part with the number of travellers, or some would never go.
    const int Stride = 49, FirstToGo = 60;

    readonly Board _board;
    /// <summary>The best of the players, as many as there are travellers.</summary>
    readonly IReadOnlyList<Score> _players;
    /// <summary>Null once players fill the board.</summary>
    readonly List<Score>? _all;

    /// <param name="travellers">The weakest first.</param>
    public Places(Board board, IReadOnlyList<Score> travellers)
    {
        (_board, _players) = (board, board.List(1, travellers.Count));
        if (_players.Count >= travellers.Count) return;
        _all = [.. _players.Concat(travellers.Where((_, number) => (number * Stride + FirstToGo) % travellers.Count >= _players.Count))
            .OrderByDescending(static score => score.First).ThenByDescending(static score => score.Second).ThenBy(static score => score.AtMs).ThenBy(static score => score.Account, StringComparer.Ordinal)];
    }

    /// <summary>Of the player who asks; null for none.</summary>
    public int? Mine => _board.Mine is not { } mine ? null : _all is null ? _board.PlaceOf(mine) : _all.FindIndex(score => score.Account == mine.Account) + 1;

    /// <summary>Those from the first to the last of these places.</summary>
    public IReadOnlyList<Score> List(int from, int to) =>
        _all is not null ? _all[Math.Min(from - 1, _all.Count)..Math.Min(to, _all.Count)] : to <= _players.Count ? [.. _players.Skip(from - 1).Take(to - from + 1)] : _board.List(from, to - from + 1);
}
