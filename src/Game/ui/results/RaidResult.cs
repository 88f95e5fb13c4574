using static TransitionCanvasManager;

/// <summary>What a raid was worth.</summary>
/// <param name="Coins">What the server has paid for it.</param>
public sealed record RaidResult(BorderBlockadeService.ScoreResult Score, int Coins = 0) : ShownResult
{
    /// <summary>How much of his health the boss has lost, in percent. Null if nobody knows.</summary>
    public int? BossLoss { get; init; }

    /// <summary>What a victory pays. A defeat pays as much of it as the boss has lost of his health.</summary>
    public int MostCoins { get; init; }
    public ResultBoardSnapshot Board { get; init; } = CaptureResultBoardFromBingoManager();

    internal override ResultView ViewIn(ResultPanel panel) => panel.raid;
}
