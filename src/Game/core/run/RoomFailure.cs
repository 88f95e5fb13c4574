using System.Collections;
using System.Globalization;
using Engine;
using OutGame.Backend;

/// <summary>Ends a run whose next room can't be built. That is nobody's defeat: what was paid for it comes back, and the hero goes home.</summary>
public sealed class RoomFailure(GameManager game)
{
    const float PatienceSeconds = 12, HoldSeconds = 0.8f;

    /// <param name="clientReason">For those who read logs.</param>
    public void Abort(int floor, int next, Room? failed, string clientReason)
    {
        if (IsUnderWay || SaveLoadDataManager.Instance is not { } save) return;
        (IsUnderWay, game.onTransition) = (true, true);
        Log.Error($"[RunLifecycle] the run ends, since its next room is missing. currentFloor={floor}, nextFloor={next}, roomType={failed?.roomType}, clientReason={clientReason}");
        game.Run(Co_Abort(save, new()
        {
            runId = save.ActiveRun.runId, currentFloor = floor, nextFloor = next, stageType = (int)save.CurrentStage, reason = "room_instantiate_failure",
            idempotencyKey = string.Create(CultureInfo.InvariantCulture, $"roomInstFail:{save.ActiveRun.runId}:{floor}:{next}"),
        }));
    }

    public bool IsUnderWay { get; private set; }

    IEnumerator Co_Abort(SaveLoadDataManager save, RunAbortRoomInstantiateFailureRequest request)
    {
        try
        {
            if (game.CurrentState == GameManager.GameState.InRun && save.CurrentGameMode == GameModeType.Normal && request.runId.Length > 0) yield return Co_GiveBack(request);
            save.AccumulateAndClearRuntimePlayTime();
            save.ResetRunProgress(saveNow: true, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
            StageManager.Instance?.SetSelectedGameMode(GameModeType.Normal, saveImmediately: true);
            if (TransitionCanvasManager.Instance is not { } covers) GoHome();
            else
            {
                bool isOver = false;
                covers.TransitionOnly(GoHome, HoldSeconds, TransitionType.Scroll, postAction: () => isOver = true);
                while (!isOver) yield return null;
            }
        }
        finally { IsUnderWay = game.onTransition = false; }
        if (game.CurrentRoom?.roomData is { } home) game.BroadcastRoomStart(home);
    }

    /// <summary>The hero doesn't wait for a server that is away.</summary>
    IEnumerator Co_GiveBack(RunAbortRoomInstantiateFailureRequest request)
    {
        Task<RunAbortRoomInstantiateFailureResponse> asked = BackendClients.Save.AbortRoomInstantiateFailureAsync(request, game.Lifetime);
        for (double latest = game.Clock.RealTime + PatienceSeconds; !asked.IsCompleted && !game.Clock.IsRealOver(latest);) yield return null;
        if (asked is { IsCompletedSuccessfully: true, Result: { ok: true } answer })
        {
            Log.Info($"[RunLifecycle] the server has ended the run. refundedSatiety={answer.refundedSatiety}");
            UserCurrencyManager.Instance?.RefreshSatietyFromCloudAsync(showLoading: false).Watch("reading the satiety that came back");
        }
        else Log.Warning($"[RunLifecycle] the server did not end the run. {asked.Exception?.GetBaseException().Message ?? (asked.IsCompletedSuccessfully ? asked.Result.error : "no answer")}");
    }

    void GoHome()
    {
        if (StageManager.Instance is not { } stages) return;
        game.SetState(GameManager.GameState.Camp);
        stages.BuildCamp();
        if (stages.GetCampRoomAtIndex(1)?.instantiatedRoom?.Get<RoomController>() is { } lobby) game.EnterRoom(lobby);
    }
}
