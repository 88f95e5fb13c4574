using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Backend;

/// <summary>
/// From the first lessons into the camp. The first camp opens only when the server knows that they are done, or another device
/// would teach them again.
/// </summary>
public sealed class LessonGateway(GameManager game)
{
    const string Surface = "tutorial_gateway", Caller = "RunLifecycle.TutorialDoneGateway";
    const int MostTries = 3;
    const float FirstWaitSeconds = 5, RetrySeconds = 0.5f, LongestPromptSeconds = 60, BreathSeconds = 0.4f;

    static bool IsConfirmed => SaveLoadDataManager.Instance is { Server.tutorialDone: true };

    /// <summary>Under the cover that the last lesson has left.</summary>
    public IEnumerator Co_TutorialDoneGatewayThenCampEnter()
    {
        // Also tells that the cover is still needed.
        TransitionCanvasManager.InstanceOrNone?.ShowLoadingMark();
        try { yield return Co_AskUntilConfirmed(); }
        finally { TransitionCanvasManager.InstanceOrNone?.HideLoadingMark(); }
        if (!IsConfirmed) yield break;
        SaveLoadDataManager.Instance?.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        game.RestartRun(CampHub.Lobby);
        TransitionCanvasManager.InstanceOrNone?.Uncover(TransitionType.Scroll);
    }

    static IEnumerator Co_AskUntilConfirmed()
    {
        yield return Co_SetTutorialDone();
        while (!IsConfirmed)
        {
            if (PopupCanvasManager.InstanceOrNone is not { connection: { } connection }) yield break;
            StartupRetryTelemetry.RetryUiShown(Surface, "reconnect", Caller, true, true, true, true, null, null);
            connection.ShowReconnect(Caller);
            yield return Wait.While(() => !connection.IsReconnectClicked, LongestPromptSeconds);
            if (!connection.IsReconnectClicked)
            {
                Log.Error("[RunLifecycle] nobody wants to try again, so the game goes back to its title");
                connection.ShowDisconnectAndRestart("tutorial_gateway_watchdog");
                yield break;
            }
            connection.ResetReconnect();
            yield return Wait.RealSeconds(RetrySeconds);
            yield return Co_SetTutorialDone();
        }
    }

    /// <summary>The hero has fallen for the first time, and woken up in the camp. News can wait until he comes again.</summary>
    public IEnumerator Co_CampEntryAfterDeathTutorial()
    {
        while (SaveLoadDataManager.Instance is not { IsCampWakeUpTutorialDone: true }) yield return null;
        yield return Wait.RealSeconds(BreathSeconds);
        (game.Arrival.SuppressesGift, game.Arrival.SuppressesNotice) = (false, true);
        game.Arrival.Begin();
    }

    static IEnumerator Co_SetTutorialDone()
    {
        float wait = FirstWaitSeconds;
        for (int tries = 1; ; tries++)
        {
            Task<TutorialSetDoneResponse> told = BackendClients.Save.SetTutorialDoneAsync(CancellationToken.None);
            while (!told.IsCompleted) yield return null;
            if (told is { IsCompletedSuccessfully: true, Result: { ok: true } answer })
            {
                if (SaveLoadDataManager.Instance is { } save) save.Server.tutorialDone = true;
                BackendEtagCache.UpdateLocal(answer.etag);
                if (EventManager.TryGetInstance(out EventManager? events)) events.OnTutorialClearedReported?.Invoke();
                yield break;
            }
            Log.Warning($"[RunLifecycle] the server doesn't know yet that the first lessons are done: {told.Exception?.GetBaseException().Message}");
            if (tries == MostTries) yield break;
            yield return Wait.RealSeconds(wait);
            wait *= 2;
        }
    }
}
