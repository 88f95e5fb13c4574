using System.Collections;
using Engine;

/// <summary>An advertisement without anything to see: it only lasts, also while the game stands still behind a popup.</summary>
sealed class TriedAds(Component screen) : IRewardedAds
{
    const float Seconds = 1.5f;

    public void ShowRewardedAd(string placement, Action onReward, Action onFailed, Action onFullScreenClosed)
    {
        screen.Run(Co_Show());

        IEnumerator Co_Show()
        {
            yield return Wait.RealSeconds(Seconds);
            onReward();
            onFullScreenClosed();
        }
    }
}
