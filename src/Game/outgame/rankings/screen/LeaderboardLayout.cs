using System.Collections;
using Engine;

/// <summary>
/// Shows one board: the first three players on their steps, below them the players around this one, and his own entry,
/// which is always visible.
/// </summary>
public sealed class LeaderboardLayout : Component
{
    const int MinScrollRank = LeaderboardService.TopPodiumCount + 1;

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

    /// <summary>The list. Null stands for all players who were left out.</summary>
    IReadOnlyList<BoardPlace?> _rows = [];

    Routine? _gliding;

    /// <summary>The player's row, or the first one: who is among the first three stands above the list.</summary>
    int MyRow => _rows.Index().FirstOrDefault(static row => row.Item is { IsMine: true }).Index;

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
        RankedBoard kind = RankedBoard.Find(category)
            ?? throw new ArgumentException($"There is no board \"{category}\".");
        var board = new ShownBoard(response, kind, neighborRadius);
        Show(board.Steps, board.List, board.Mine);
        myNotRankedRoot.Object.IsOn = board.Mine is null;
        ShowEmptyState(board.Steps.Count == 0 && board.List.Count == 0 ? "leaderboard_empty" : null);
        if (preserveScroll)
            return;
        _gliding?.Stop();
        if (IsActive)
            _gliding = Run(Co_GlideToPlayer());
        // A list that is still to appear goes there when it does.
        else
            entries.GoTo(MyRow);
    }

    /// <summary>Empties all but the tabs.</summary>
    public void Clear()
    {
        _gliding?.Stop();
        Show(steps: [], list: [], mine: null);
        myNotRankedRoot.Object.IsOn = false;
    }

    /// <param name="message">A key; null for none.</param>
    public void ShowEmptyState(string? message)
    {
        emptyStateRoot.Object.IsOn = message is not null;
        if (message is not null)
            emptyStateText.Show(message);
    }

    protected override void Created() => entries.HeightOf = row => _rows[row] is null ? ellipsisHeight : rowHeight;

    void Show(IReadOnlyList<BoardPlace> steps, IReadOnlyList<BoardPlace?> list, BoardPlace? mine)
    {
        for (int i = 0; i < topRanks.Length; i++)
            ShowOrHide(topRanks[i], steps.ElementAtOrDefault(i));
        _rows = list;
        entries.Show(list, static (LeaderboardEntrySlotUI slot, BoardPlace? place) => slot.Show(place));
        ShowOrHide(mySlot, mine);

        static void ShowOrHide(LeaderboardEntrySlotUI slot, BoardPlace? place)
        {
            slot.Object.IsOn = place is not null;
            if (place is not null)
                slot.Show(place);
        }
    }

    /// <summary>The list has its final height only after it was laid out twice, one picture apart.</summary>
    IEnumerator Co_GlideToPlayer()
    {
        yield return Wait.Shown;
        yield return Wait.Shown;
        entries.GoTo(MyRow, glideSeconds);
    }
}
