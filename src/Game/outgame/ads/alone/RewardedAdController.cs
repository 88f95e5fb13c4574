namespace OutGame.Ads;

/// <inheritdoc/>
public sealed class RewardedAdController : FullScreenAdController
{
    /// <summary>At once, and not when it has closed.</summary>
    public event Action? OnUserEarnedReward;

    protected override AdFormat Format => AdFormat.Rewarded;

    protected override void Earned() => OnUserEarnedReward?.Invoke();
}
