using Engine;

namespace OutGame.Analytics;

/// <summary>When a session begins and ends.</summary>
public sealed partial class AnalyticsEventManager
{
    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        Application application = Game.Application;
        application.Paused += GoToBackground;
        application.FocusLost += GoToBackground;
        application.Resumed += ComeBack;
        application.FocusGained += ComeBack;
        application.Quitting += Quit;
        if (Journal.Session.IsOpen)
        {
            // An ad or a page may have been opened by the game before this one, which can't report its end any more.
            RetentionTelemetry.EndExternalFlow();
            return;
        }
        BeginSession();
        RetentionTelemetry.OnColdStart();
    }

    protected override void Started() => Run(Co_Open());

    protected override void Destroyed()
    {
        Application application = Game.Application;
        application.Paused -= GoToBackground;
        application.FocusLost -= GoToBackground;
        application.Resumed -= ComeBack;
        application.FocusGained -= ComeBack;
        application.Quitting -= Quit;
        base.Destroyed();
    }

    /// <summary>Writes the first events only after the first picture, which would come later otherwise.</summary>
    IEnumerator<object?> Co_Open()
    {
        yield return Wait.Shown;
        AirbridgeAttributionStore.Initialize();
        if (Journal.IsReady)
            yield break;
        // Nothing is left to wait for, so the time that is measured here is 0.
        RecordFirebaseInitStart();
        Journal.IsReady = true;
        RecordFirebaseInitEnd();
        FlushPendingEvents();
    }

    void GoToBackground()
    {
        if (Journal.Session.Leave(Journal.Now))
            RetentionTelemetry.OnBackground();
    }

    void ComeBack()
    {
        if (Journal.Session.Return(Journal.Now) is { TotalMinutes: >= SessionTimeoutMinutes })
            BeginSession();
        RetentionTelemetry.OnForeground();
    }

    void BeginSession()
    {
        EndSession();
        Journal.Session.Begin(Journal.Now);
    }

    void EndSession()
    {
        if (!Journal.Session.IsOpen)
            return;
        (TimeSpan total, TimeSpan background) = Journal.Session.End(Journal.Now);
        LogMirroredEvent(
            AnalyticsEvent.SessionEnd,
            [
                AnalyticsParam.Of("engagement_time_sec", (total - background).TotalSeconds),
                AnalyticsParam.Of("total_session_sec", total.TotalSeconds),
                AnalyticsParam.Of("background_time_sec", background.TotalSeconds),
            ]
        );
        IAP.LimitedPackageCampService.RecordSessionEndAsync().Watch("the end of a session");
    }

    async Task Quit()
    {
        const int LongestWaitSeconds = 2;
        // A game that only begins anew is still the same sitting.
        if (Game.Application.RestartScene is not null)
            return;
        EndSession();
        try
        {
            // Waits by the real clock, since the clock of a demo at high speed runs ahead of the disk.
            await Journal.Sink.Finished.WaitAsync(TimeSpan.FromSeconds(LongestWaitSeconds));
        }
        catch (TimeoutException)
        {
            Log.Warning($"{LogPrefix} the last events may be lost, since the disk is slow");
        }
    }
}
