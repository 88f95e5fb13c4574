/// <summary>
/// A board as the player sees it, with his present name and face. It is written anew from the server's answer, which
/// stays as it is: whoever asks next gets the same one.
/// </summary>
sealed class ShownBoard
{
    const int Podium = LeaderboardService.TopPodiumCount;

    readonly LeaderboardGetResponse _answer;
    readonly RankedBoard _board;

    /// <summary>0 if the player has none.</summary>
    readonly int _myRank;

    /// <param name="radius">How many players the list has above and below this one.</param>
    public ShownBoard(LeaderboardGetResponse answer, RankedBoard board, int radius)
    {
        (_answer, _board, _myRank) = (answer, board, RankOf(answer));
        Steps = [.. answer.entries.Take(Podium).Select((entry, index) => Place(entry, index + 1))];
        List = Neighbours(radius);
        Mine = ReadMine();
    }

    /// <summary>The first three.</summary>
    public IReadOnlyList<BoardPlace> Steps { get; }

    /// <summary>The players around this one. Null stands for all who were left out.</summary>
    public IReadOnlyList<BoardPlace?> List { get; }

    /// <summary>Null if the player has no score that could be shown.</summary>
    public BoardPlace? Mine { get; }

    static ProfileMineDto? Me => UserProfileService.Instance.Current;

    static int RankOf(LeaderboardGetResponse answer) =>
        answer.myRank >= 1 ? answer.myRank
        : answer.myEntry is { rank: >= 1 } mine ? mine.rank
        : answer.contextEntries.Find(static entry => entry is { isMe: true, rank: >= 1 })?.rank ?? 0;

    List<BoardPlace?> Neighbours(int radius)
    {
        LeaderboardLayout.ComputeScrollRankWindow(_myRank, radius, out int first, out int last, out bool hasGap);
        IEnumerable<BoardPlace> places;
        if (_answer.contextEntries.Count > 0)
        {
            hasGap |= _answer.contextEllipsis;
            places = _answer
                .contextEntries.Where(static entry => entry.rank > Podium)
                .Select(entry => Place(entry, entry.rank));
        }
        // The answer has only his own entry, far below the steps.
        else if (_myRank > Podium)
            places = _answer.myEntry is { } own ? [Place(own, _myRank)] : [];
        // He stands on a step or has no rank, so the list begins right below the steps.
        else
            places = _answer.entries.Take(last).Skip(first - 1).Select((entry, index) => Place(entry, first + index));
        return hasGap ? [null, .. places] : [.. places];
    }

    BoardPlace? ReadMine()
    {
        LeaderboardEntryDto? told = _answer.myEntry;
        (int first, int second) = (told?.scorePrimary ?? 0, told?.scoreSecondary ?? 0);
        // If the server tells no score, the one that this device knows is shown.
        if (first < 1 && _board.Own?.Invoke() is { } known)
            (first, second) = (known.First, known.Second);
        if (told is null && first < 1 && !_board.IsOneNumber)
            return null;
        return Mark(told ?? new(), told is null ? 0 : _myRank, _board.Write(first, second, told?.scoreText ?? ""));
    }

    BoardPlace Place(LeaderboardEntryDto entry, int rank)
    {
        string score = _board.Write(entry.scorePrimary, entry.scoreSecondary, entry.scoreText);
        return entry.isMe || rank == _myRank
            ? Mark(entry, rank, score)
            : new(rank, entry.displayName, entry.avatarId, entry.frameId, score, IsMine: false);
    }

    /// <summary>The player's own place. The server may still have his last name and face.</summary>
    static BoardPlace Mark(LeaderboardEntryDto entry, int rank, string score) =>
        new(
            rank,
            Me is { displayName.Length: > 0 } named ? named.displayName : entry.displayName,
            Me is { avatarId.Length: > 0 } dressed ? dressed.avatarId : entry.avatarId,
            Me is { frameId.Length: > 0 } framed ? framed.frameId : entry.frameId,
            score,
            IsMine: true
        );
}
