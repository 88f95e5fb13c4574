/*
 * Translates calls that bring a result in pieces into the panel's views and into one ShownResult
 * for its general Show. Rewards and board are set first and picked up when the result is shown:
 * the rewards stay until they are replaced, while the board is used up by the next run or raid.
 * Wherever a handler may be null, HideAlone takes its place, so confirming always does something.
 */
using Engine;
using static TransitionCanvasManager;

/// <summary>
/// Members for others who build on this game. Each leads to a view, or makes a <see cref="ShownResult"/> of what was
/// given before, piece by piece.
/// </summary>
public sealed partial class ResultPanel
{
    /// <summary>
    /// Null is shown as an empty list. Showing a result doesn't clear them, so a second victory
    /// without a new call brings the same rewards again.
    /// </summary>
    IReadOnlyList<RewardPopup.RewardItemData>? _victoryRewards,
        _defeatRewards;
    /// <summary>
    /// The default value means that no board was given, and TakeBoard then falls back to the one in
    /// play.
    /// </summary>
    ResultBoardSnapshot _board;

    /// <summary>
    /// Looks the box up beside the view on each read, as do the other properties that return a Box.
    /// </summary>
    public Box resultVictoryGO => victory.Object.Need<Box>();
    public Button victoryConfirmButton => victory.confirm;
    public BingoBoardView victoryBoardView3x3 => victory.smallBoard;
    public BingoBoardView victoryBoardView4x4 => victory.largeBoard;
    public ResultRewardSlotDisplay[] victoryRewardSlots => victory.rewards.slots;

    public Box resultDefeatGO => defeat.Object.Need<Box>();
    public Button defeatConfirmButton => defeat.confirm;
    public BingoBoardView defeatBoardView3x3 => defeat.smallBoard;
    public BingoBoardView defeatBoardView4x4 => defeat.largeBoard;
    public Box defeatRewardsRoot => defeat.rewards.Object.Need<Box>();
    public ResultRewardSlotDisplay[] defeatRewardSlots => defeat.rewards.slots;

    public Box borderBlockadeResultGO => raid.Object.Need<Box>();
    public Button borderBlockadeConfirmButton => raid.confirm;
    public Text borderBlockadeDamageText => raid.damage;
    public Text borderBlockadeTimeBonusText => raid.timeBonus;
    public Text borderBlockadeFinalScoreText => raid.finalScore;
    public Box borderBlockadeNewRecordGO => raid.newRecord;
    public BingoBoardView borderBlockadeBoardView3x3 => raid.smallBoard;
    public BingoBoardView borderBlockadeBoardView4x4 => raid.largeBoard;

    public Box moonEventResultGO => song.Object.Need<Box>();
    public Button moonEventConfirmButton => song.confirm;
    public Text moonEventScoreText => song.score;
    public Text moonEventPerfectText => song.perfect;
    public Text moonEventGoodText => song.good;
    public Text moonEventMissText => song.miss;
    public Box moonEventRewardsRoot => song.rewards.Object.Need<Box>();
    public ResultRewardSlotDisplay[] moonEventRewardSlots => song.rewards.slots;
    public float moonEventScoreDelay => song.scoreDelay;
    public float moonEventPerfectDelay => song.perfectDelay;
    public float moonEventGoodDelay => song.goodDelay;
    public float moonEventMissDelay => song.missDelay;
    public float moonEventCountDuration => song.countSeconds;

    /// <summary>Always true: the game doesn't start without this view.</summary>
    public bool HasMoonEventResult() => true;

    /// <param name="handler">Null only hides the result. So it is with all that show one.</param>
    public void SetOnConfirm(Action? handler) => _onConfirm = handler ?? HideAlone;

    public void SetVictoryRewards(IReadOnlyList<RewardPopup.RewardItemData>? rewards) => _victoryRewards = rewards;

    public void SetDefeatRewards(IReadOnlyList<RewardPopup.RewardItemData>? rewards) => _defeatRewards = rewards;

    /// <summary>Counts for the next result only. Without it the board in play is shown.</summary>
    public void SetResultBoardData(
        BlessInstance?[,]? boardState,
        int boardDimension,
        bool[]? cursedSlots,
        TagColorMapping? colorMapping,
        Color[]? frameColors
    ) => _board = new(boardState, boardDimension, cursedSlots, colorMapping, frameColors);

    /// <summary>
    /// Picks only the list that fits the outcome; the other one stays untouched for a later result.
    /// </summary>
    public void Show(bool isVictory, Action? onConfirm) =>
        Show(
            new RunResult(isVictory, (isVictory ? _victoryRewards : _defeatRewards) ?? []) { Board = TakeBoard() },
            onConfirm ?? HideAlone
        );

    /// <summary>
    /// Without a score nothing is shown, the handler isn't called and a board given before stays
    /// for the next result. Coins and the boss's loss can't be passed here, so they keep the
    /// defaults of RaidResult: 0 and null.
    /// </summary>
    public void ShowBorderBlockadeVictory(BorderBlockadeService.ScoreResult? scoreResult, Action? onConfirm)
    {
        if (scoreResult is not null)
            Show(new RaidResult(scoreResult) { Board = TakeBoard() }, onConfirm ?? HideAlone);
    }

    /// <summary>
    /// Takes no board, so one that was set before a song waits for the next run or raid. The reward
    /// is handed on as it is, even with a null item or an amount of 0.
    /// </summary>
    public void ShowMoonEvent(
        int score,
        int perfect,
        int good,
        int miss,
        Action? onConfirm,
        Item? rewardItem,
        int rewardAmount
    ) =>
        Show(
            new SongResult(score, perfect, good, miss) { Reward = (rewardItem, rewardAmount) },
            onConfirm ?? HideAlone
        );

    /// <summary>
    /// Goes through the flow instead of hiding the panel directly, because the flow also lets go of
    /// its cover. While it holds one, it counts a result as shown and turns down the next.
    /// </summary>
    static void HideAlone() => TransitionCanvasManager.Instance.Results.HideAlone();

    /// <summary>
    /// Reads the board before clearing it, so that each one given is shown once and can't turn up
    /// in a later result.
    /// </summary>
    ResultBoardSnapshot TakeBoard()
    {
        ResultBoardSnapshot board = _board.OrInPlay();
        _board = default;
        return board;
    }
}
