using Audio.BGM;
using Engine;
using OutGame.Analytics;

/// <summary>
/// The one way into a run, whatever leads there. Callers say only which run it is; all that every run needs happens
/// here, in one order. A hero who can't be given all of it comes home, and gets back what he has paid.
/// </summary>
public sealed class RunStart(GameManager game)
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static StageManager Stages => StageManager.Instance;

    /// <summary>Leads the hero out of the camp. The parameters are those of <see cref="Passage.Lead"/>.</summary>
    /// <param name="build">Calls <see cref="Begin"/> or <see cref="GoOn"/>.</param>
    public void Leave(
        Action build,
        float holdSeconds,
        Action? arrive = null,
        StageType? onMap = null,
        float coverSeconds = -1
    )
    {
        const float MusicSeconds = 0.5f;
        CampArrivalFlowManager.Instance.CancelForCampExit("a run");
        Passage.Lead(game, build, holdSeconds, arrive, onMap, coverSeconds);
        game.BroadcastRoomExit(game.CurrentRoom?.roomData);
        Bgm.FadeOut(MusicSeconds);
    }

    /// <summary>Begins a new run on its first floor.</summary>
    /// <param name="prepare">Writes into the save which run it is: its mode, its name, its stage.</param>
    /// <param name="stage">Left out, the one that the save names then.</param>
    public void Begin(Action prepare, StageType? stage = null)
    {
        bool isWhole = false;
        bool stands = TryBuild(() =>
        {
            if (Stages.IsInCampMode)
                KeepCamp();
            prepare();
            SpecialMode? mode = game.Mode;
            StageType first = stage ?? Stages.GetUpcomingRunStartStage();
            Save.Live.Begin(keepsBlessings: mode is null);
            Save.BeginRun();
            CampaignRunObjectiveTracker.BeginRun(Save.ActiveRun.campaignRoute);
            game.PlayClock.Begin();
            GameManager.ResetAllPlayersRunStartPassiveState();
            if (mode is null)
                game.Stages.LayCurses();
            else
                mode.LayBoard();
            ItemManager.Instance.BootFromSave(true);
            game.SetState(GameManager.GameState.InRun);
            EnterStage(first);
            // The hero who was in the camp has gone, and another one has only come with this room.
            if (mode is not null)
            {
                GameManager.ResetAllPlayersRunStartPassiveState();
                Save.SaveRuntimeCheckpointAtGateway(immediate: false);
            }
            mode?.Equip(game.ActivePlayer);
            isWhole = true;
        });
        // In a special mode a room alone isn't enough: the player has paid for all that belongs to it.
        if (!stands || !isWhole && game.Mode is not null)
        {
            game.RoomFailure.Abort(0, 0, Stages.GetRoom(0), "initial_room_instantiate_failed");
            return;
        }
        // The player's other machine hears of this run before he pays for a second one there. A run of another mode is
        // no news for it, and would count as newer than what he does there meanwhile.
        if (game.Mode is null)
        {
            // He has taken along what lay there.
            game.Home.LeftBehind = null;
            Save.Copies.Want();
        }
        KarmaManager.Instance.ConsumePendingGrantsAtRunStartAsync().Watch("taking what waits for the run");
    }

    /// <summary>Goes on with the run that the save holds back, in the room in which the game was closed.</summary>
    public void GoOn()
    {
        bool stands = TryBuild(() =>
        {
            using (Save.HoldBack())
                Load();
            StageStart.MakePopups();
            Stages.BuildFromSave();
            float[] gathered = [.. Save.Player1.gathered];
            EventManager.Instance.ResumeRoom(game.StartSavedRoom);
            game.ActivePlayer?.Gathered = gathered;
        });
        if (!stands)
        {
            int floor = Save.CurrentFloorInStage;
            game.RoomFailure.Abort(floor, floor, Stages.GetRoom(floor), "continued_room_instantiate_failed");
            return;
        }
        if (Save.Server.pendingGrants.Count > 0)
            KarmaManager.Instance.ConsumePendingGrantsAtRunStartAsync().Watch("taking what waits for the run");
        RetentionTelemetry.OnRunResumed();
        // The game may still be open on the machine where the run was left. It hears of this now, but the server takes
        // no copy from here before it has sent the one that was skipped.
        if (!GameCloudSaveAdapter.Instance.TakeSkipped())
            Save.Copies.Want();
        EventManager.Instance.OnBoardUpdated?.Invoke(BingoManager.Instance.GetCurrentBoardState());
    }

    /// <summary>Goes on with another stage of the same run.</summary>
    /// <param name="prepare">Writes into the save how far the run has come.</param>
    /// <param name="goHome">
    /// Called if that stage can't be built. Left out, the run ends, and the player gets back what he has paid.
    /// </param>
    public void GoOnWith(StageType stage, Action prepare, Action? goHome = null)
    {
        bool stands = TryBuild(() =>
        {
            // The next stage takes the place of this one with all that still flies to the hero.
            ItemFlight.FinishAll();
            prepare();
            EnterStage(stage);
        });
        if (stands)
            return;
        if (goHome is not null)
            goHome();
        else
            game.RoomFailure.Abort(0, 0, Stages.GetRoom(0), "next_segment_instantiate_failed");
    }

    /// <summary>
    /// Whoever comes back from another mode finds the camp as he has left it, and so does he whose run can't begin.
    /// </summary>
    void KeepCamp()
    {
        // A developer's jump doesn't come through Leave, and open news would hold the hero in his run.
        CampArrivalFlowManager.Instance.CancelForCampExit("a run");
        UIManager.Instance.ForceCloseAll();
        game.Home.LeftBehind = Save.CreateHubPreparationSnapshot(includeBlessings: true);
        Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    void EnterStage(StageType stage)
    {
        game.Stages.Begin(stage);
        Save.SaveRuntimeCheckpointAtGateway(immediate: false);
        game.StartSavedRoom();
    }

    /// <summary>False when the hero stands in no new room. If he does, nothing else that fails ends a run.</summary>
    bool TryBuild(Action build)
    {
        RoomController? left = game.CurrentRoom;
        try
        {
            build();
        }
        catch (Exception problem)
        {
            Log.Error("[run] the stage could not be built", problem);
        }
        if (
            game is not { CurrentState: GameManager.GameState.InRun, ActivePlayer: not null }
            || game.CurrentRoom is not { IsAlive: true } room
            || room == left
        )
            return false;
        // Otherwise the buttons of the camp would still be seen in the run, or nothing at all: the hud was hidden while
        // the hero walked through the gate.
        FixedCanvasManager.InstanceOrNone?.SetPanelForState(game.CurrentState);
        FixedCanvasManager.InstanceOrNone?.ShowFullHud();
        return true;
    }

    /// <summary>
    /// Puts the run in the place of the camp. The order matters, since each part needs those before it.
    /// </summary>
    void Load()
    {
        try
        {
            game.Rooms.LeaveStage();
            Stages.Clear();
        }
        finally
        {
            // If it still waited, nothing else would be saved any more.
            Save.Continues.PutBack();
        }
        CampaignRunObjectiveTracker.RestoreForContinue(
            Save.ActiveRun.campaignRoute,
            Math.Max(Save.ActiveRun.campaignObjectivePlayerHitCount, CountedHits.Instance.Of(Save.ActiveRun.runId))
        );
        Save.LoadSaveIntoRuntime();
        OldAltarOffers.Renew(Save);
        BlessManager.Instance.Offers.RebuildRandomOfferStateFromRuntime();
        game.currentPlayerType = Save.Runtime.player1.playerType;
        game.RunEnd.Forget();
        Game.Own<PlayedMode>().Forget();
        game.SetState(GameManager.GameState.InRun);
        game.PlayClock.Begin(Save.Runtime.playSeconds);
        ItemManager.Instance.BootFromSave(true);
    }
}
