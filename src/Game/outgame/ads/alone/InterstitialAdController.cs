namespace OutGame.Ads;

/// <summary>Shows advertisements that nobody has asked for, so there is always some time between two of them.</summary>
public sealed class InterstitialAdController : FullScreenAdController
{
    public float cooldownSeconds = 90;

    double? _shownAt;

    public InterstitialAdController() => placement = AdPlacement.GameoverInterstitial;

    protected override AdFormat Format => AdFormat.Interstitial;

    public override bool Show()
    {
        bool isTooSoon = _shownAt is { } shown && !Clock.IsRealOver(shown + cooldownSeconds);
        if (isTooSoon || !base.Show())
            return false;
        _shownAt = Clock.RealTime;
        return true;
    }
}
