using Engine;

/// <summary>What the player reads when a special mode has ended. The mode writes it, and then it is shown.</summary>
public sealed class ModeResult
{
    bool _isGivenBack;

    public List<RewardPopup.RewardItemData> Rewards { get; } = [];

    /// <summary>False when the account refuses what it was given here. Null when nothing was.</summary>
    public Task<bool>? Given { get; set; }

    /// <summary>Shows a result of the mode's own in place of the usual one. Gets what follows after it.</summary>
    public Action<Action>? ShowOwn { get; set; }

    /// <summary>Adds something that the player had paid. The result calls it that.</summary>
    public void GiveBack(RewardPopup.RewardItemData paid)
    {
        Rewards.Add(paid);
        _isGivenBack = true;
    }

    /// <param name="onConfirm">Called when the player has read it.</param>
    public void Show(GameManager game, bool isVictory, Action onConfirm)
    {
        if (ShowOwn is { } show)
            show(onConfirm);
        else
            TransitionCanvasManager.Instance.ShowResultWithTransition(
                isVictory,
                victoryRewards: isVictory ? Rewards : null,
                defeatRewards: isVictory ? null : Rewards,
                postAction: () => RunEnd.TellRefused(game, Given),
                onConfirm: onConfirm,
                givesBack: _isGivenBack
            );
    }
}
