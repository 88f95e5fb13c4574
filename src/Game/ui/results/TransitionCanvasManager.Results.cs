/*
 * Turns the loose arguments of callers into a result record and hands it to the ResultFlow, which
 * does the showing, hiding and covering. The record is built before the flow is called, so hero,
 * tally and board are read before any preAction can clear the run. A board snapshot travels inside
 * the record until a view draws it with ShowOn. The hiding methods build nothing and only pass
 * their callbacks on.
 */
using Engine;

/// <summary>The way to <see cref="ResultFlow"/>, and members for others that only lead there.</summary>
public partial class TransitionCanvasManager
{
    /// <summary>
    /// Looked up on first use and kept, so the ResultFlow has to sit on the same object as this
    /// component.
    /// </summary>
    public ResultFlow Results => field ??= Object.Need<ResultFlow>();
    public ResultPanel resultPanel => Results.panel;

    /// <summary>
    /// Call it while the run's board still stands, since it reads the live BingoManager. The cursed
    /// slots are spread into a new array, so later changes to the manager's own collection don't
    /// reach the snapshot.
    /// </summary>
    public static ResultBoardSnapshot CaptureResultBoardFromBingoManager()
    {
        BingoManager bingo = BingoManager.Instance;
        return new(
            bingo.GetCurrentBoardState(),
            bingo.BoardDimension,
            [.. bingo.GetCursedSlots()],
            bingo.colorMapping,
            bingo.GetFrameColors()
        );
    }

    public bool IsResultPanelVisible() => Results.IsShown;

    /// <summary>
    /// Only the list that fits the outcome is used, and null becomes an empty one. Results.Show
    /// takes onConfirm before preAction and postAction, unlike the parameters here; all are
    /// Actions, so the compiler wouldn't notice a swap.
    /// </summary>
    public void ShowResultWithTransition(
        bool isVictory,
        List<RewardPopup.RewardItemData>? victoryRewards,
        List<RewardPopup.RewardItemData>? defeatRewards,
        Action? preAction = null,
        Action? postAction = null,
        Action? onConfirm = null,
        ResultBoardSnapshot boardSnapshot = default
    ) =>
        Results.Show(
            new RunResult(isVictory, (isVictory ? victoryRewards : defeatRewards) ?? [])
            {
                Board = boardSnapshot.OrInPlay(),
            },
            onConfirm,
            preAction,
            postAction
        );

    public void ShowBorderBlockadeResultWithTransition(
        BorderBlockadeService.ScoreResult? scoreResult,
        Action? preAction = null,
        Action? postAction = null,
        Action? onConfirm = null,
        ResultBoardSnapshot boardSnapshot = default
    )
    {
        // Without a score nothing is shown and none of the three callbacks is passed on, so a
        // caller can't count on them to continue.
        if (scoreResult is not null)
            Results.Show(
                new RaidResult(scoreResult) { Board = boardSnapshot.OrInPlay() },
                onConfirm,
                preAction,
                postAction
            );
    }

    /// <summary>False while another result is shown.</summary>
    public bool ShowMoonEventResultWithTransition(
        int score,
        int perfect,
        int good,
        int miss,
        Action? preAction,
        Action? onConfirm,
        Item? rewardItem,
        int rewardAmount
    ) =>
        Results.Show(
            new SongResult(score, perfect, good, miss) { Reward = (rewardItem, rewardAmount) },
            onConfirm,
            preAction
        );

    public void HideResultWithTransition(Action? midAction = null, Action? postAction = null) =>
        Results.Hide(midAction, postAction);

    public void HideResultUnderCircle(Action onHidden, bool returnToCamp = false) =>
        Results.HideUnderCover(onHidden, returnToCamp);

    public void JustHideResultUI(Action? postAction = null) => Results.HideAlone(postAction);

    public void CoverForCampReturn(Action onCovered) => Results.CoverForCampReturn(onCovered);

    public void ExitMoonEventResult(Action midAction) => Results.Hide(midAction);

    /// <summary>The board as it was when the run ended. What comes after must not change the result.</summary>
    public readonly record struct ResultBoardSnapshot(
        BlessInstance?[,]? BoardState,
        int BoardDimension,
        bool[]? CursedSlots,
        TagColorMapping? ColorMapping,
        Color[]? FrameColors
    )
    {
        /// <summary>
        /// A default snapshot has a null board and dimension 0, so it counts as not given and
        /// OrInPlay captures the live board instead.
        /// </summary>
        public bool IsValid => BoardState is not null && BoardDimension > 0;

        /// <summary>The board in play, where no other one was given.</summary>
        internal ResultBoardSnapshot OrInPlay() => IsValid ? this : CaptureResultBoardFromBingoManager();

        /// <summary>Shows it in the view that has its size.</summary>
        internal void ShowOn(BingoBoardView small, BingoBoardView large)
        {
            // Only dimension 4 takes the large view; any other, such as 3, goes to the small one.
            bool isLarge = BoardDimension == 4;
            // Both views are switched each time, or the one from an earlier result could stay
            // visible beside the new one.
            small.Object.IsOn = !isLarge;
            large.Object.IsOn = isLarge;
            (isLarge ? large : small).UpdateBoardFromSnapshot(
                BoardState,
                BoardDimension,
                CursedSlots,
                FrameColors,
                ColorMapping
            );
        }
    }
}
