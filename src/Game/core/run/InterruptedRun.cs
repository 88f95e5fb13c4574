using System.Collections;
using Audio.BGM;
using Engine;
using OutGame.Analytics;
using OutGame.Backend;

/// <summary>
/// Asks the player at the start whether the run in which the game was closed goes on, and brings him back into its
/// room. Whatever happens, the run goes on or it is given up, and from then on the game is saved again.
/// </summary>
public sealed class InterruptedRun(GameManager game)
{
    const float LongestPullSeconds = 3,
        LongestCheckSeconds = 6,
        HoldSeconds = 0.5f,
        MusicSeconds = 0.5f;

    Routine? _asking;

    /// <summary>
    /// Asks in the camp that was built in place of the run. Nothing begins there, and nothing is saved, before the
    /// player has answered.
    /// </summary>
    public void Ask() => _asking = game.Run(Co_Ask());

    /// <summary>The question goes with its scene. The next camp asks again.</summary>
    public void StopAsking() => _asking?.Stop();

    /// <summary>Builds the run that the save holds, under a cover.</summary>
    public void GoOn()
    {
        game.onTransition = true;
        Bgm.FadeOut(MusicSeconds);
        TransitionCanvasManager.Behind(Build, HoldSeconds, Arrive);
    }

    IEnumerator Co_Ask()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        game.StopPlay(this);
        try
        {
            while (game.onTransition || TransitionCanvasManager.Instance.IsCovered)
                yield return null;
            if (BackendEndpoints.IsElsewhere)
                yield return Co_HearOfOthers(save);
            bool? answer = null;
            // Newcomers learn the camp first, so their run is given up.
            if (save.IsCampTutorialDone)
                yield return Co_AskPlayer(save, goesOn => answer = goesOn);
            // The next start asks again.
            if (answer is null && save.Continues.Waiting is not null && game.Game.Application.IsQuitting)
                yield break;
            if (answer == true)
                yield return Co_CheckAgain(save);
            if (answer == true && save.Continues.TryBegin())
            {
                yield return save.SaveToDisk();
                GoOn();
            }
            else
                GiveUp(save);
        }
        finally
        {
            game.ResumePlay(this);
        }
    }

    /// <summary>
    /// The server may refuse the run meanwhile. Whatever else closes the question, it is asked again.
    /// </summary>
    IEnumerator Co_AskPlayer(SaveLoadDataManager save, Action<bool> answered)
    {
        bool isAnswered = false;
        while (!isAnswered && save.Continues.Waiting is { } kept && !game.Game.Application.IsQuitting)
        {
            if (
                Popups.Get<ContinuePopup>() is { IsOpen: false } question
                && UIManager.Instance.CurrentOpenPopup is not GiveUpPopup
            )
                question.Ask(
                    Continues.Left(kept.activeRun),
                    isFromElsewhere: save.Local.serverCopy.fromRun == kept.activeRun.runId,
                    goesOn =>
                    {
                        isAnswered = true;
                        answered(goesOn);
                    }
                );
            yield return null;
        }
        if (save.Continues.Waiting is not null)
            yield break;
        // Nothing would follow from an answer about a run that is gone.
        Popups.Get<ContinuePopup>().Close();
        Popups.Get<GiveUpPopup>().Close();
    }

    /// <summary>The player may have thought about his answer for an hour, and played on elsewhere meanwhile.</summary>
    IEnumerator Co_CheckAgain(SaveLoadDataManager save)
    {
        if (!BackendEndpoints.IsElsewhere)
            return Co_Check(save, LongestCheckSeconds);
        GameCloudSaveAdapter.Instance.PullAgain();
        return Co_HearOfOthers(save);
    }

    /// <summary>
    /// The player may have ended the run on another machine, or come further there. Without a line he is asked soon all
    /// the same.
    /// </summary>
    IEnumerator Co_HearOfOthers(SaveLoadDataManager save)
    {
        yield return Wait.While(
            static () => !NetConnectivity.IsDefinitelyOffline && !GameCloudSaveAdapter.Instance.IsPullCompleted,
            LongestPullSeconds
        );
        // A save that comes from elsewhere ends this game, and the next one asks.
        while (GameCloudSaveAdapter.Instance.IsExchanging)
            yield return null;
        if (GameCloudSaveAdapter.Instance.BuildLastPullResult() is { fetchSucceeded: true })
            yield return Co_Check(save, LongestPullSeconds);
    }

    /// <summary>Drops the run when the server knows better.</summary>
    IEnumerator Co_Check(SaveLoadDataManager save, float longestSeconds)
    {
        if (save.Continues.Waiting is not { activeRun.runId: var runId })
            yield break;
        LoadingWheel wheel = PopupCanvasManager.Instance.loading;
        using var patience = new CancellationTokenSource();
        wheel.Show();
        try
        {
            Task<ServerRunCheck.Answer> check = ServerRunCheck.Ask(runId, patience.Token);
            yield return Wait.Ended(check, longestSeconds);
            if (!check.IsCompletedSuccessfully || check.Result == ServerRunCheck.Answer.GoesOn)
                yield break;
            Log.Info($"[Continue] the server says {check.Result} of run {ShortName(runId)}");
            save.Continues.Forget();
            if (check.Result == ServerRunCheck.Answer.BelongsToAnother)
                PopupCanvasManager.Instance.ShowSystemMessage(
                    "gm_continue_authority_mismatch",
                    SystemMessages.UsualSeconds
                );
        }
        finally
        {
            patience.Cancel();
            wheel.Hide();
        }
    }

    /// <summary>The camp stands already.</summary>
    void GiveUp(SaveLoadDataManager save)
    {
        if (save.Continues.Waiting is { } kept)
            RunReports.GiveUp(kept.activeRun);
        save.Continues.Forget();
        save.SetAutoCommitSuppressed(false);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        RunSettlement.SettleLeft();
        game.Arrival.Begin();
        GameCloudSaveAdapter.Instance.TakeSkipped();
    }

    void Build()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        StageManager stages = StageManager.Instance;
        try
        {
            Build(save, stages);
        }
        catch (Exception problem)
        {
            Log.Error("[Continue] the run could not be built again", problem);
        }
        finally
        {
            save.SetAutoCommitSuppressed(false);
        }
        if (game.CurrentRoom is not { IsAlive: true } || stages.IsInCampMode)
            game.RoomFailure.Abort(
                save.CurrentFloorInStage,
                save.CurrentFloorInStage,
                stages.GetRoom(save.CurrentFloorInStage),
                "continued_room_instantiate_failed"
            );
    }

    /// <summary>In this order: what is played comes out of the save, and each part asks for those before it.</summary>
    void Build(SaveLoadDataManager save, StageManager stages)
    {
        EventManager events = EventManager.Instance;
        game.Rooms.LeaveStage();
        stages.Clear();
        save.Continues.PutBack();
        CampaignRunObjectiveTracker.RestoreForContinue(
            save.ActiveRun.campaignRoute,
            Math.Max(save.ActiveRun.campaignObjectivePlayerHitCount, CountedHits.Instance.Of(save.ActiveRun.runId))
        );
        save.LoadSaveIntoRuntime();
        OldAltarOffers.Renew(save);
        BlessManager.Instance.Offers.RebuildRandomOfferStateFromRuntime();
        game.currentPlayerType = save.Runtime.player1.playerType;
        game.RunEnd.Forget();
        game.SetState(GameManager.GameState.InRun);
        game.PlayClock.Begin(save.Runtime.playSeconds);
        ItemManager.Instance.BootFromSave(true);
        save.SetAutoCommitSuppressed(false);
        StageStart.MakePopups();
        stages.BuildFromSave();
        events.ResumeRoom(game.StartSavedRoom);
        if (save.Server.pendingGrants.Count > 0)
            KarmaManager.Instance.ConsumePendingGrantsAtRunStartAsync().Watch("taking what waits for the run");
        // Or the buttons of the camp would be seen in it.
        FixedCanvasManager.InstanceOrNone?.SetPanelForState(game.CurrentState);
        RetentionTelemetry.OnRunResumed();
        // The machine on which it was left may still be on.
        save.Copies.Want();
        events.OnBoardUpdated?.Invoke(BingoManager.Instance.GetCurrentBoardState());
    }

    void Arrive()
    {
        if (!game.RoomFailure.IsUnderWay)
            game.onTransition = false;
    }

    static string ShortName(string runId) => runId.Length > 6 ? runId[^6..] : runId;
}
