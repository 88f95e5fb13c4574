using static TransitionCanvasManager;

/// <summary>A run that was won or lost.</summary>
public sealed record RunResult(bool IsVictory, IReadOnlyList<RewardPopup.RewardItemData> Rewards) : ShownResult
{
    /// <summary>Whether these aren't rewards, but what the player had paid for the run.</summary>
    public bool AreGivenBack { get; init; }
    public RunTally Tally { get; init; } = RunTally.Capture();
    public ResultBoardSnapshot Board { get; init; } = CaptureResultBoardFromBingoManager();

    internal override ResultView ViewIn(ResultPanel panel) => IsVictory ? panel.victory : panel.defeat;
}
