namespace OutGame.Ads;

/// <inheritdoc/>
public sealed class RewardedAdController : FullScreenAdController
{
    /// <summary>Raised at once, and not only when the advertisement has closed.</summary>
    public event Action? OnUserEarnedReward;

    protected override AdFormat Format => AdFormat.Rewarded;

    protected override void Earned() => OnUserEarnedReward?.Invoke();
}
