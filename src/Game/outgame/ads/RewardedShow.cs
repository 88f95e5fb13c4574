/*
 * Takes one rewarded advertisement from the request to its outcome. Begin waits for the network,
 * then takes a spare or loads an advertisement, and Present shows it with this object as its
 * viewer. From there the viewer's calls and the routine Co_Watch compete to reach End, which lets
 * only the first one through. A try that finds nothing to present goes straight to Miss.
 * AdsManager.ShowRewardedAd has taken the place before Begin, and End or Miss gives it back.
 */
using System.Collections;
using Engine;
using OutGame.Analytics;

namespace OutGame.Ads;

/// <summary>
/// One try to watch an advertisement for a reward. Whatever the network does, it ends exactly once: with the reward,
/// without it, or because no advertisement could be shown.
/// </summary>
sealed class RewardedShow(AdsManager ads, AdPlacement placement, Action onReward, Action? onFailed, Action? onClosed)
    : IAdViewer
{
    const string NoAd = "UI_NoAd_Info";
    const string TooLate = "it does not open";
    const float OpenSeconds = 12,
        GoneSeconds = 5;

    IFullScreenAd _ad = null!; // Present sets these three before anything can be seen.
    RtWait? _wait;
    Routine _watch = null!;
    /// <summary>
    /// These only ever turn from false to true. End reads the first two to choose between reward,
    /// plain closing and failure.
    /// </summary>
    bool _isOpen,
        _isEarned,
        _hasEnded;

    public async Task Begin()
    {
        try
        {
            bool isReady = await ads.IsReadyInTime();
            // The order matters: a place without a unit gives up before a spare is taken, and
            // loading starts only when no spare is there.
            if (!isReady)
                Miss(AnalyticsAdUnavailableReason.SdkNotReady);
            else if (ads.GetAdUnitId(placement, AdFormat.Rewarded) is not { Length: > 0 } unit)
                Miss(AnalyticsAdUnavailableReason.CannotShow);
            else if (ads.Spares.Take(placement) is { } ready)
                Present(ready);
            else
                await LoadAndPresent(unit);
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Error($"[ads] nothing can be shown for {placement}", problem);
            // Without this the place would stay taken, and ShowRewardedAd would turn down each
            // later try there.
            Miss(AnalyticsAdUnavailableReason.CannotShow);
        }
    }

    public void Opened()
    {
        // An opening that comes after End must not announce a fullscreen advertisement, because
        // the matching NotifyFullscreenAdEnded would never follow.
        if (_hasEnded || _isOpen)
            return;
        _isOpen = true;
        RetentionTelemetry.EndWait(_wait, RtWaitResult.Success, null);
        Tell(AnalyticsEvent.AdRewardedShown);
        SoundManager.Instance.NotifyFullscreenAdPresented();
    }

    /// <summary>The reward is paid when the game can be seen again.</summary>
    public void Rewarded()
    {
        if (_hasEnded || _isEarned)
            return;
        // Only a mark: End reads it and calls onReward, so a reward reported after End changes
        // nothing.
        _isEarned = true;
        Tell(AnalyticsEvent.AdRewardedCompleted);
    }

    public void Closed() => End(isClosed: true, "");

    public void Failed(string problem) => End(isClosed: false, problem);

    public void Paid(AdValue value) =>
        AdsRevenueRouter.TrackPaid(ads.Network.Name, placement, AdFormat.Rewarded, value);

    async Task LoadAndPresent(string unit)
    {
        IFullScreenAd? ad;
        string problem;
        using (new SlowWait(SlowWait.UsualSeconds))
            (ad, problem) = await AdLoads.Load(ads.Network, AdsManager.BuildAdRequest(AdFormat.Rewarded, unit));
        if (ad is not null)
        {
            Present(ad);
            return;
        }
        Log.Warning($"[ads] none for {placement}: {problem}");
        ads.Spares.RetryLater(placement);
        // Any problem other than the timeout counts as NoFill, "cannot_show" included.
        Miss(
            problem == AdLoads.TimedOut ? AnalyticsAdUnavailableReason.LoadTimeout : AnalyticsAdUnavailableReason.NoFill
        );
    }

    void Present(IFullScreenAd ad)
    {
        _ad = ad;
        ads.Spares.ForgetTries(placement);
        _wait = RetentionTelemetry.BeginWait(RtAction.AdShow, RtSurface.Ad, opId: null, retryNo: 0);
        RetentionTelemetry.BeginExternalFlow();
        // Started before Show, because a Show that throws leads straight to End, which stops this
        // routine.
        _watch = ads.Run(Co_Watch(ad));
        try
        {
            ad.Show(this);
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Failed(problem.Message);
        }
    }

    void End(bool isClosed, string problem)
    {
        if (_hasEnded)
            return;
        // Set before any callback runs, so that a Closed or Failed arriving during the steps below
        // is ignored.
        _hasEnded = true;
        _watch.Stop();
        // Opened has already ended the wait with success. One that never opened ends here, as
        // Timeout if Co_Watch gave up and otherwise as Fail.
        if (!_isOpen)
            RetentionTelemetry.EndWait(
                _wait,
                problem == TooLate ? RtWaitResult.Timeout : RtWaitResult.Fail,
                AnalyticsAdUnavailableReason.CannotShow
            );
        RetentionTelemetry.EndExternalFlow();
        if (_isOpen)
            SoundManager.Instance.NotifyFullscreenAdEnded();
        if (isClosed)
        {
            // The place is freed only after the reward, so that nobody begins the next advertisement before it.
            if (_isEarned)
                Call(onReward);
            ads.Free(placement);
            Call(onClosed);
        }
        else
        {
            Log.Warning($"[ads] the advertisement for {placement} could not be shown: {problem}");
            Miss(AnalyticsAdUnavailableReason.CannotShow);
        }
        AdLoads.Destroy(_ad);
        // An advertisement is shown only once, so the next one is asked for however this one
        // ended.
        ads.PreloadRewardedAd(placement);
    }

    /// <summary>Ends without an advertisement.</summary>
    void Miss(string reason)
    {
        // Freed before onFailed, so a caller that tries again from inside it finds the place open.
        ads.Free(placement);
        Tell(AnalyticsEvent.AdRewardedUnavailable, AnalyticsParam.Of("reason", reason));
        if (onFailed is null)
            SystemMessages.Refuse(NoAd);
        Call(onFailed);
    }

    void Call(Action? told)
    {
        // A caller that throws must not keep End from freeing the place, destroying the
        // advertisement and preloading the next.
        try
        {
            told?.Invoke();
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Error($"[ads] the caller has failed after the advertisement for {placement}", problem);
        }
    }

    void Tell(string what, params AnalyticsParam[] more) =>
        AnalyticsEventManager.Instance.LogMirroredEvent(
            what,
            [AnalyticsParam.Of("ad_placement", $"{placement}"), .. more]
        );

    /// <summary>
    /// Ends an advertisement that never opens, or that closes without saying so. Otherwise the game would stay silent,
    /// and the place could never show another one.
    /// </summary>
    IEnumerator Co_Watch(IFullScreenAd ad)
    {
        double late = ads.Clock.RealTime + OpenSeconds;
        while (!_isOpen)
        {
            if (ads.Clock.IsRealOver(late))
                End(isClosed: false, TooLate);
            yield return null;
        }
        Application window = ads.Game.Application;
        // Moves forward while the advertisement shows or the window is paused or without focus. If
        // that lasts until second 30, the loop ends at about second 35.
        double seen = ads.Clock.RealTime;
        while (!ads.Clock.IsRealOver(seen + GoneSeconds))
        {
            if (ad.IsShowing || !window.HasFocus || window.IsPaused)
                seen = ads.Clock.RealTime;
            yield return null;
        }
        // An earned reward makes this count as a normal closing, with onReward and then onClosed;
        // otherwise it goes to Miss and onFailed.
        End(isClosed: _isEarned, "it has gone without a word");
    }
}
