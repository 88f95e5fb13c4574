using Engine;
using static TransitionCanvasManager;

/// <summary>
/// What the player reads when something has ended. It is made at that moment, since the run is cleared away before he
/// reads it, and nothing changes it later. A new kind of result is a record here, a <see cref="ResultView{T}"/> and
/// that view's box in run-result.xml.
/// </summary>
public abstract record ShownResult
{
    /// <summary>The hero in the skin that he wears. Without one, the view shows its usual hero.</summary>
    public Picture? Hero { get; init; } =
        GameManager.Instance.ActivePlayer?.Object.GetInChildren<Figure>(alsoInactive: true)?.picture;

    /// <summary>The circle closes for it, also where another cover hides the game already.</summary>
    internal virtual bool ClosesCircle => false;

    internal abstract ResultView ViewIn(ResultPanel panel);
}

/// <summary>A run that was won or lost.</summary>
public sealed record RunResult(bool IsVictory, IReadOnlyList<RewardPopup.RewardItemData> Rewards) : ShownResult
{
    /// <summary>Whether these aren't rewards, but what the player had paid for the run.</summary>
    public bool AreGivenBack { get; init; }
    public RunTally Tally { get; init; } = RunTally.Capture();
    public ResultBoardSnapshot Board { get; init; } = CaptureResultBoardFromBingoManager();

    internal override ResultView ViewIn(ResultPanel panel) => IsVictory ? panel.victory : panel.defeat;
}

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

/// <summary>How well the rhythm of a song was kept at the moon festival.</summary>
public sealed record SongResult(int Score, int Perfect, int Good, int Miss) : ShownResult
{
    public bool IsLost { get; init; }

    /// <summary>What was won, and how many of it.</summary>
    public (Item? Item, int Amount) Reward { get; init; }

    internal override bool ClosesCircle => true;

    internal override ResultView ViewIn(ResultPanel panel) => panel.song;
}
