/// <summary>Shows advertisements for a reward. Without one nobody has to watch anything.</summary>
public interface IRewardedAds
{
    /// <param name="placement">Where in the game it is shown.</param>
    /// <param name="onReward">Only when it was watched to its end.</param>
    /// <param name="onFullScreenClosed">Whether there was a reward or not.</param>
    void ShowRewardedAd(string placement, Action onReward, Action onFailed, Action onFullScreenClosed);
}
