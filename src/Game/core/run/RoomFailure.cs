using System.Collections;
using Engine;
using OutGame.IAP;

/// <summary>
/// Ends a run that can't go on. If its next room can't be built, that isn't a defeat: the player gets back what he has
/// paid for the run, and the hero goes home.
/// </summary>
public sealed class RoomFailure(GameManager game)
{
    public bool IsUnderWay { get; private set; }

    /// <param name="clientReason">Only written into the log.</param>
    public void Abort(int floor, int next, Room? failed, string clientReason)
    {
        if (!IsUnderWay)
            game.Run(Co_GoHome(() => GiveBack(floor, next, failed, clientReason)));
    }

    /// <summary>
    /// The server knows that the run is over: it was ended on another device. Here it ends without a result, but floors
    /// that were cleared here alone are paid.
    /// </summary>
    public void LeaveEnded()
    {
        if (IsUnderWay)
            return;
        game.Run(Co_GoHome(Report));
        GameCloudSaveAdapter.Instance.TakeSkipped();
    }

    void GiveBack(int floor, int next, Room? failed, string clientReason)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        Log.Error(
            $"[RunLifecycle] the run ends, since its next room is missing. currentFloor={floor}, nextFloor={next}, "
                + $"roomType={failed?.roomType}, clientReason={clientReason}"
        );
        // A run that hasn't begun yet was paid too. Its price comes back in the step that ends it: a game that is
        // closed now keeps both changes or none.
        if (
            game.CurrentState != GameManager.GameState.Tutorial
            && save.CurrentGameMode == GameModeType.Normal
            && save.ActiveRun.runId.Length > 0
        )
        {
            UserCurrencyManager.Instance.Runs.GiveBack(floor, next);
            ReadyWithinGame.TakeBack(save.ActiveRun);
        }
        if (game.Mode is { } mode)
        {
            LimitedPackageCampService.NotifySpecialModeRunEnded();
            // No result is shown.
            game.Run(mode.Co_GiveBack(ModeLoss.CantGoOn, new()));
        }
    }

    static void Report()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        PopupCanvasManager.Instance.ShowSystemMessage("gm_floor_transition_mismatch", SystemMessages.UsualSeconds);
        RunOutcome run = RunOutcome.Capture(save, StageManager.Instance, isVictory: false);
        RunEndMessages.Leave(
            run,
            save.ActiveRun.stageBossDefeated,
            RunRewards.Build(run).Sum(static reward => reward.amount)
        );
        // What Hazel has given for this run was used up in it.
        KarmaManager.Instance.ClearSessionPermanents();
    }

    /// <param name="settle">Called before the save forgets the run.</param>
    IEnumerator Co_GoHome(Action settle)
    {
        IsUnderWay = true;
        try
        {
            try
            {
                settle();
                ForgetRun();
            }
            finally
            {
                // Even if that fails, since there is no room where he could stay.
                game.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
            }
            while (game.Home.IsUnderWay)
                yield return null;
        }
        finally
        {
            IsUnderWay = false;
        }
    }

    void ForgetRun()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        game.Mode?.Forget();
        save.ResetRunProgress(saveNow: true, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        StageManager.Instance.SetSelectedGameMode(GameModeType.Normal, saveImmediately: true);
    }
}
