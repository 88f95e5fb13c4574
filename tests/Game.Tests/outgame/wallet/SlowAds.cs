/// <summary>An ad that goes on until the test says how it ended.</summary>
sealed class SlowAds : IRewardedAds
{
    public Action? Reward, Failed, Closed;

    public void ShowRewardedAd(string placement, Action onReward, Action onFailed, Action onFullScreenClosed) => (Reward, Failed, Closed) = (onReward, onFailed, onFullScreenClosed);
}
