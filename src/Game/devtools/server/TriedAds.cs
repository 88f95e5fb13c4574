using Engine;

/// <summary>An advertisement without anything to see: it only lasts.</summary>
sealed class TriedAds(Component screen) : IRewardedAds
{
    const float Seconds = 1.5f;

    public void ShowRewardedAd(string placement, Action onReward, Action onFailed, Action onFullScreenClosed) => screen.After(Seconds, () =>
    {
        onReward();
        onFullScreenClosed();
    });
}
