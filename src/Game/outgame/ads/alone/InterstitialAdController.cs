namespace OutGame.Ads;

/// <summary>An advertisement that nobody has asked for, so it never comes twice within a short time.</summary>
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
