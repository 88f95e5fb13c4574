using System.Globalization;
using Audio.BGM;
using Engine;

/// <summary>
/// Leads out of the camp into a special mode, once its entry was paid. The camp is remembered as it was left.
/// </summary>
public sealed class SpecialModeEntry(GameManager game)
{
    const float HoldSeconds = 1,
        MusicSeconds = 0.5f;

    /// <summary>How many times the next run pays its reward. The run takes it over.</summary>
    public int PendingMultiplier { get; private set; } = 1;

    /// <summary>
    /// Makes the id of a run, a new one for each start. This device keeps what belongs to the run under that id, and no
    /// server knows it.
    /// </summary>
    public static string CreateName(GameModeType mode, int level) =>
        string.Create(
            CultureInfo.InvariantCulture,
            $"run_special_{mode}_{level}_{Game.Current.Clock.GetUtcNow().UtcTicks:x}_{Guid.NewGuid():N}"
        );

    /// <inheritdoc cref="GameManager.CanStartSpecialModeFromLobby"/>
    public bool CanStart(GameModeType type, out string failure)
    {
        string? why =
            SpecialMode.Of(type) is null ? "event_mode_start_failed"
            : game.onTransition ? "event_mode_transition_busy"
            : !StageManager.Instance.IsInCampMode ? "event_mode_camp_only"
            : null;
        failure = why is null ? "" : Game.Of<Texts>().Get(why);
        return why is null;
    }

    /// <inheritdoc cref="GameManager.TryStartSpecialModeFromLobby"/>
    public bool TryStart(
        GameModeType type,
        int rewardMultiplier,
        int selectedLevel,
        string consumedKeyType,
        int consumedKeyAmount
    )
    {
        if (!CanStart(type, out _) || SpecialMode.Of(type) is not { } chosen)
            return false;
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        StageManager stages = StageManager.Instance;
        PendingMultiplier = Math.Max(1, rewardMultiplier);
        KeepForRefund(progress, type, chosen.LevelFrom(selectedLevel), consumedKeyType, Math.Max(0, consumedKeyAmount));
        stages.SetSelectedGameMode(type, saveImmediately: true);
        Game.Own<PlayedMode>().Forget();
        SpecialMode mode = game.Mode!; // The save names it by now.
        CampArrivalFlowManager.Instance.CancelForCampExit("CampToSpecialMode");
        // If it can't be built, the hero arrives in the camp, where no mode is played.
        Passage.Lead(game, () => Build(mode), HoldSeconds, () => game.Mode?.Arrive(), mode.OnMap());
        game.BroadcastRoomExit(game.CurrentRoom?.roomData);
        Bgm.FadeOut(MusicSeconds);
        return true;
    }

    /// <summary>Begins the mode while a cover lies over the camp.</summary>
    void Build(SpecialMode mode)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        StageManager stages = StageManager.Instance;
        UIManager.Instance.ForceCloseAll();
        game.Home.LeftBehind = save.CreateHubPreparationSnapshot(includeBlessings: true);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        bool isWhole = false;
        try
        {
            BeginMode(save, stages, mode);
            isWhole = game.Stages.HasBegun;
        }
        catch (Exception problem)
        {
            Log.Error("[run] the special mode could not be built", problem);
        }
        // A room alone isn't enough: the player has paid for all that belongs to the mode.
        if (!isWhole)
            game.RoomFailure.Abort(0, 0, stages.GetRoom(0), "initial_room_instantiate_failed");
    }

    void BeginMode(SaveLoadDataManager save, StageManager stages, SpecialMode mode)
    {
        // The hero goes too: he is made anew, without the blessings that wait for him in the camp.
        game.Rooms.LeaveStage();
        stages.Clear();
        mode.Prepare();
        game.SetState(GameManager.GameState.InRun);
        FixedCanvasManager.InstanceOrNone?.SetPanelForState(game.CurrentState);
        StageType target = stages.GetUpcomingRunStartStage();
        BeginRun(save);
        game.PlayClock.Begin();
        mode.LayBoard();
        ItemManager.Instance.BootFromSave(true);
        game.StageFlow_BeginNewStage(target);
        save.SaveRuntimeCheckpointAtGateway(immediate: false);
        game.StartSavedRoom();
        mode.Equip(game.ActivePlayer);
        KarmaManager.Instance.ConsumePendingGrantsAtRunStartAsync().Watch("taking what waits for the run");
    }

    /// <summary>The run belongs to no stage of the list, and to no road through the campaign.</summary>
    void BeginRun(SaveLoadDataManager save)
    {
        save.Live.Begin(keepsBlessings: false);
        save.Identity.ForgetPrepared();
        ActiveRunData run = save.ActiveRun;
        run.runId = CreateName(save.CurrentGameMode, save.Progress.selectedEventModeLevel);
        run.runSeed = 0;
        run.runStartedAtTicks = game.Clock.GetUtcNow().UtcTicks;
        run.normalStageIndex = -1;
        run.rngEventSeq = 0;
        run.runRewardMultiplier = PendingMultiplier;
        PendingMultiplier = 1;
        run.campaignRoute = null;
        save.BeginRun();
    }

    /// <summary>Notes the keys that come back when the run is lost, unless the server gives them back.</summary>
    static void KeepForRefund(ProgressSave progress, GameModeType mode, int level, string key, int amount)
    {
        progress.pendingEventRefundMode = mode;
        progress.selectedEventModeLevel = level;
        progress.pendingEventRefundKeyType = key;
        progress.pendingEventRefundKeyAmount = amount;
        if (string.IsNullOrWhiteSpace(key) || amount < 1)
            progress.pendingEventRefundAttemptId = "";
        else if (string.IsNullOrWhiteSpace(progress.pendingEventRefundAttemptId))
            progress.pendingEventRefundAttemptId = $"eventRefund:{Guid.NewGuid():N}";
    }
}
