using Engine;

/// <summary>What the player reads when a special mode has ended. The mode writes it, and then it is shown.</summary>
public sealed class ModeResult
{
    /// <summary>
    /// So long the player waits for the server when a mode ends, won or lost. What it hasn't answered by then goes on
    /// without him: it is stored, and asked again later.
    /// </summary>
    public const float LongestWaitSeconds = 8;

    bool _isGivenBack;

    public List<RewardPopup.RewardItemData> Rewards { get; } = [];

    /// <summary>False when the account refuses what it was given here. Null when nothing was.</summary>
    public Task<bool>? Given { get; set; }

    /// <summary>A result of the mode's own, shown in place of the usual one.</summary>
    public ShownResult? Own { get; set; }

    /// <summary>Adds something that the player had paid. The result calls it that.</summary>
    public void GiveBack(RewardPopup.RewardItemData paid)
    {
        Rewards.Add(paid);
        _isGivenBack = true;
    }

    /// <param name="onConfirm">Called when the player has read it.</param>
    public void Show(GameManager game, bool isVictory, Action onConfirm) =>
        TransitionCanvasManager.Instance.Results.Show(
            Own ?? new RunResult(isVictory, Rewards) { AreGivenBack = _isGivenBack },
            onConfirm,
            after: () => RunEnd.TellRefused(game, Given)
        );
}
