using System.Collections;
using Engine;

/// <summary>
/// Shows one board: the first three players on their steps, below them the players around this one, and his own entry,
/// which is always visible.
/// </summary>
public sealed class LeaderboardLayout : Component
{
    const int TopFixedRankCount = LeaderboardService.TopPodiumCount,
        MinScrollRank = TopFixedRankCount + 1,
        OutOfTopDisplayThreshold = 100;

    /// <summary>The steps of the first, the second and the third.</summary>
    public required LeaderboardEntrySlotUI[] topRanks;
    public required Rows entries;
    public required LeaderboardEntrySlotUI mySlot;
    public required Box myNotRankedRoot,
        emptyStateRoot;
    public required Text emptyStateText;
    public int neighborRadius = LeaderboardService.DefaultContextRadius;
    public float rowHeight = 118,
        ellipsisHeight = 48,
        glideSeconds = 0.3f;

    List<ScrollRow> _rows = [];

    /// <summary>The player's row. The first three stand above the list and have none.</summary>
    int? _mine;
    Routine? _gliding;

    static ProfileMineDto? Me => UserProfileService.Instance.Current;

    /// <summary>Calculates which ranks the list below the steps covers.</summary>
    public static void ComputeScrollRankWindow(
        int myRank,
        int radius,
        out int scrollStart,
        out int scrollEnd,
        out bool showEllipsisAfterTopThree
    )
    {
        int around = Math.Max(1, radius);
        scrollStart = myRank < 1 ? MinScrollRank : Math.Max(MinScrollRank, myRank - around);
        scrollEnd = myRank < 1 ? MinScrollRank + 2 * around : myRank + around;
        showEllipsisAfterTopThree = scrollStart > MinScrollRank;
    }

    /// <param name="preserveScroll">Whether the list stays where it is. Otherwise it scrolls to the player.</param>
    public void ApplyEntries(LeaderboardGetResponse response, string category, bool preserveScroll)
    {
        int rank = RankOf(response);
        // Other readers of this answer need the rank as well, so it is written there.
        if (rank >= 1)
        {
            response.myRank = rank;
            if (response.myEntry is { rank: < 1 } own)
                own.rank = rank;
        }
        var board = new Board(response, RankedBoard.Find(category), NameOf(response), rank);
        ShowSteps(board);
        ShowList(board);
        ShowEmptyState(response.entries.Count == 0 && _rows.Count == 0 ? "leaderboard_empty" : null);
        ShowMine(board);
        if (preserveScroll)
            return;
        _gliding?.Stop();
        if (IsActive)
            _gliding = Run(Co_GlideToPlayer());
        // A list that is still to appear goes there when it does.
        else
            entries.GoTo(_mine ?? 0);
    }

    /// <summary>Empties all but the tabs.</summary>
    public void Clear()
    {
        _gliding?.Stop();
        _rows = [];
        _mine = null;
        entries.Show(_rows, static (LeaderboardEntrySlotUI slot, ScrollRow row) => { });
        foreach (LeaderboardEntrySlotUI slot in topRanks)
            slot.Object.IsOn = false;
        mySlot.Object.IsOn = false;
        myNotRankedRoot.Object.IsOn = false;
    }

    /// <param name="message">A key; null for none.</param>
    public void ShowEmptyState(string? message)
    {
        emptyStateRoot.Object.IsOn = message is not null;
        if (message is not null)
            emptyStateText.Show(message);
    }

    protected override void Created() =>
        entries.HeightOf = row => _rows[row].Entry is null ? ellipsisHeight : rowHeight;

    static int RankOf(LeaderboardGetResponse response)
    {
        if (response.myRank >= 1)
            return response.myRank;
        if (response.myEntry is { rank: >= 1 } mine)
            return mine.rank;
        return response.contextEntries.Find(static entry => entry is { isMe: true, rank: >= 1 })?.rank ?? 0;
    }

    static string? NameOf(LeaderboardGetResponse response) =>
        (
            (string?[])
                [
                    Me?.displayName,
                    response.myEntry?.displayName,
                    response.contextEntries.Find(static entry => entry.isMe)?.displayName,
                    response.entries.Find(static entry => entry.isMe)?.displayName,
                ]
        ).FirstOrDefault(static name => !string.IsNullOrEmpty(name));

    /// <summary>
    /// Writes the score as the board shows it. The player's own entry also gets his present name and look, whatever the
    /// server has stored.
    /// </summary>
    static LeaderboardEntryDto Prepare(LeaderboardEntryDto entry, bool isMine, Board board)
    {
        if (isMine)
        {
            if (board.MyName is not null)
                entry.displayName = board.MyName;
            if (Me is { avatarId.Length: > 0 } dressed)
                entry.avatarId = dressed.avatarId;
            if (Me is { frameId.Length: > 0 } framed)
                entry.frameId = framed.frameId;
        }
        if (board.Kind is { } kind)
            entry.scoreText = kind.Write(entry);
        return entry;
    }

    void ShowSteps(Board board)
    {
        List<LeaderboardEntryDto> first = board.Response.entries;
        for (int i = 0; i < TopFixedRankCount; i++)
        {
            bool isThere = i < first.Count;
            topRanks[i].Object.IsOn = isThere;
            if (!isThere)
                continue;
            bool isMine = first[i].isMe || board.MyRank == i + 1;
            topRanks[i].Setup(Prepare(first[i], isMine, board), isMine, i + 1);
        }
    }

    void ShowList(Board board)
    {
        _rows = RowsOf(board.Response, board.MyRank);
        _mine = null;
        for (int i = 0; i < _rows.Count; i++)
        {
            if (_rows[i].Entry is not { } entry)
                continue;
            bool isMine = IsMine(_rows[i]);
            Prepare(entry, isMine, board);
            if (isMine)
                _mine = i;
        }
        entries.Show(_rows, (LeaderboardEntrySlotUI slot, ScrollRow row) =>
        {
            if (row.Entry is null)
                slot.ShowEllipsis();
            else
                slot.Setup(row.Entry, IsMine(row), row.Rank);
        });

        // Ranks begin at 1, so an unknown rank (0) fits no row.
        bool IsMine(ScrollRow row) => row.Entry is { isMe: true } || row.Rank == board.MyRank;
    }

    List<ScrollRow> RowsOf(LeaderboardGetResponse response, int rank)
    {
        ComputeScrollRankWindow(rank, neighborRadius, out int start, out int end, out bool hasGap);
        List<ScrollRow> rows = [];
        // The answer has the players around this one.
        if (response.contextEntries.Count > 0)
        {
            if (response.contextEllipsis || hasGap)
                rows.Add(default);
            rows.AddRange(
                response
                    .contextEntries.Where(static entry => entry.rank > TopFixedRankCount)
                    .Select(static entry => new ScrollRow(entry.rank, entry))
            );
        }
        // It has only his own entry, far below the steps.
        else if (rank > TopFixedRankCount)
        {
            if (hasGap)
                rows.Add(default);
            if (response.myEntry is { } own)
                rows.Add(new(rank, own));
        }
        // He stands on a step or has no rank, so the list begins right below the steps.
        else
            for (int place = start; place <= Math.Min(end, response.entries.Count); place++)
                rows.Add(new(place, response.entries[place - 1]));
        return rows;
    }

    void ShowMine(Board board)
    {
        bool isOnBoard = board.Response.myEntry is not null;
        LeaderboardEntryDto? own = board.Response.myEntry
            ?? new()
            {
                avatarId = "default",
                frameId = "default",
                isMe = true,
            };
        // If the server tells no score, the one that this device knows is shown.
        if (own.scorePrimary < 1 && board.Kind?.Own?.Invoke() is var (first, second, _))
        {
            own.scorePrimary = first;
            own.scoreSecondary = second;
        }
        if (!isOnBoard && own.scorePrimary < 1 && board.Kind is not { IsOneNumber: true })
            own = null;
        mySlot.Object.IsOn = own is not null;
        myNotRankedRoot.Object.IsOn = own is null;
        if (own is null)
            return;
        Prepare(own, isMine: true, board);
        int toldRank = isOnBoard ? board.MyRank : 0;
        if (toldRank is >= 1 and <= OutOfTopDisplayThreshold)
            mySlot.Setup(own, isMine: true, toldRank);
        else
            mySlot.SetupAsMyOutOfTop(own, Game.Of<Texts>().Get("leaderboard_out_of_top"), toldRank);
    }

    /// <summary>The list has its final height only after it was laid out twice, one picture apart.</summary>
    IEnumerator Co_GlideToPlayer()
    {
        yield return Wait.Shown;
        yield return Wait.Shown;
        entries.GoTo(_mine ?? 0, glideSeconds);
    }

    /// <summary>The board that is being shown.</summary>
    /// <param name="MyRank">0 if the player has no rank.</param>
    readonly record struct Board(LeaderboardGetResponse Response, RankedBoard? Kind, string? MyName, int MyRank);

    /// <summary>One line of the list.</summary>
    /// <param name="Entry">Null for the dots that stand for players who were left out.</param>
    readonly record struct ScrollRow(int Rank, LeaderboardEntryDto? Entry);
}
