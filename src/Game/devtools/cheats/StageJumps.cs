using System.Diagnostics.CodeAnalysis;
using Audio.BGM;
using Engine;

/// <summary>
/// Brings a developer anywhere in the game without playing. Inside a run he goes on as it is; into another stage he takes his
/// blessings and his board along, and nothing of what he does there counts for the account.
/// </summary>
public sealed class StageJumps(GameManager game)
{
    const float HoldSeconds = 0.5f, MusicSeconds = 0.5f;

    /// <summary>Those whose first floor can be chosen.</summary>
    public static IReadOnlyList<StageType> Stages { get; } =
    [
        StageType.Prison, StageType.Sewer, StageType.Library, StageType.Kitchen, StageType.Training,
        StageType.Harbor, StageType.ClockTower, StageType.Garden, StageType.Cethedral, StageType.Gate,
    ];

    public static IEnumerable<StageType> All => Enum.GetValues<StageType>().Where(stage => stage != StageType.None);

    /// <summary>Until the hero is home again.</summary>
    public bool BeganRun { get; private set; }

    public void Forget()
    {
        BeganRun = false;
        StageManager.InstanceOrNone?.ClearCampaignStageCheatRouteOverride();
    }

    // Inside a run.

    /// <summary>To the last floor of the stage. Who is there already stays.</summary>
    public void ToBoss()
    {
        if (!CanJump(out SaveLoadDataManager? save, out StageManager? stages) || !IsPlayed || game.ActivePlayer is not { IsDie: false } || stages.CurrentStageData is not { roomSequence.Count: >= 2 and var floors }) return;
        if (save.CurrentFloorInStage < floors - 1 && stages.GetRoom(floors - 1) is { instantiatedRoom.IsAlive: true } last) game.Floors.Leave(floors - 1, last);
    }

    /// <summary>To the boss at that floor of a classic run, counted through all its stages.</summary>
    public void ToClassicCheckpoint(int floor)
    {
        const int LastFloor = StageManager.ClassicSegmentFloorCount - 1;
        if (!CanJump(out SaveLoadDataManager? save, out StageManager? stages) || !stages.IsClassicModeActive || game.CurrentState != GameManager.GameState.InRun) return;
        int segment = Math.Clamp(floor / StageManager.ClassicSegmentFloorCount, 1, ClassicSegments.Count) - 1;
        StageType stage = stages.Segments.StageOf(segment);
        if (stage == save.CurrentStage)
        {
            ToBoss();
            return;
        }
        game.AbortBossCinematicsForForfeit();
        game.LeaveForGood();
        stages.Segments.GoTo(segment);
        game.Stages.Begin(stage);
        save.Progress.currentFloorInStage = LastFloor;
        stages.SyncFromProgress();
        game.StartSavedRoom();
    }

    /// <summary>As if the stage had been won. After a jump to the campaign its next stage begins.</summary>
    public void ClearStage()
    {
        if (!CanJump(out SaveLoadDataManager? save, out StageManager? stages)) return;
        if (stages.CampaignStageCheatRoute is { } route) GoOn(route, stages);
        else if (WhyNotClear(save) is { } reason) Log.Warning($"[Cheat] clear current stage skipped: {reason}");
        else game.OnStageClear();
    }

    // Into another stage.

    /// <summary>On the first floor of a campaign stage.</summary>
    public void ToCampaignStage(CampaignStageRoute route)
    {
        if (!CanJump(out SaveLoadDataManager? save, out StageManager? stages)) return;
        if (stages.CampaignCatalog is not { } catalog || !catalog.TryResolve(route, out _, out StageSetting? setting))
        {
            Log.Warning($"[Cheat] campaign stage jump route resolve failed. route={route.chapterId}:{route.difficulty}:{route.stageIndex}");
            return;
        }
        Begin(save, stages, setting.stageType, route.stageIndex, route);
    }

    /// <summary>On the first floor of any stage, with the numbers that it has where it comes first.</summary>
    public void ToStage(StageType stage)
    {
        if (CanJump(out SaveLoadDataManager? save, out StageManager? stages)) Begin(save, stages, stage);
    }

    /// <summary>A new run in the mode of that map.</summary>
    public void ToSpecialMap(StageType key)
    {
        if (!CanJump(out _, out StageManager? stages)) return;
        if (!stages.TryGetSpecialMap(key, out SpecialMapRegistry.Entry? map))
        {
            Log.Warning($"[Cheat] special map jump failed: registry entry missing. stage={key}");
            return;
        }
        if (!map.Validate(out string? issue))
        {
            Log.Warning($"[Cheat] special map jump failed: {issue} stage={key}");
            return;
        }
        Cover(() =>
        {
            game.AbortBossCinematicsForForfeit();
            game.LeaveForGood();
            Forget();
            if (TutorialManager.InstanceOrNone is { } lessons) lessons.IsTutorialActive = false;
            StageEntry.Build(map.gameMode);
            BeganRun = true;
        });
    }

    // In place of the camp.

    public static bool CanBegin(StageType stage) => stage == StageType.Camp || StageManager.Instance?.TryGetSpecialMap(stage, out _) == true || Find(stage) is not null;

    /// <summary>A run that ends without a result leads there, if a developer has chosen it. False when it leads home.</summary>
    public bool TryBeginWhereChosen()
    {
        StageType stage = CheatSettings.BootStageOverride;
        if (stage is StageType.None or StageType.Camp || !CanBegin(stage) || SaveLoadDataManager.Instance is not { } save || StageManager.Instance is not { } stages) return false;
        game.LeaveStage();
        save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        if (stages.TryGetSpecialMap(stage, out SpecialMapRegistry.Entry? map)) StageEntry.Build(map.gameMode);
        else Begin(save, stages, stage);
        return true;
    }

    /// <summary>To Hazel, as after a run.</summary>
    public void ToKarmaShop()
    {
        if (CanJump(out _, out _)) Cover(() => game.Waking.Come(hasFallen: false));
    }

    bool IsPlayed => game.CurrentState is GameManager.GameState.InRun or GameManager.GameState.Tutorial;

    bool CanJump([NotNullWhen(true)] out SaveLoadDataManager? save, [NotNullWhen(true)] out StageManager? stages)
    {
        (save, stages) = (SaveLoadDataManager.Instance, StageManager.Instance);
        return save is not null && stages is not null && !game.onTransition && CheatSettings.EnableCheatMenu;
    }

    /// <summary>Null for what is no stage of the campaign.</summary>
    static CampaignStageRoute? Find(StageType stage)
    {
        foreach (CampaignChapterDefinition chapter in StageManager.Instance?.CampaignCatalog?.chapters ?? [])
            for (int index = 0; index < chapter.GetStageCount(CampaignDifficulty.Normal); index++)
                if (chapter.TryGetStageSetting(CampaignDifficulty.Normal, index, out StageSetting? setting) && setting.stageType == stage) return new() { chapterId = chapter.chapterId, stageIndex = index };
        return null;
    }

    /// <summary>Those of the first chapter are known by their number alone.</summary>
    void Begin(SaveLoadDataManager save, StageManager stages, StageType stage)
    {
        CampaignStageRoute? found = Find(stage);
        Begin(save, stages, stage, found?.stageIndex ?? -1, found?.chapterId == StageManager.FirstChapterId ? null : found);
    }

    void Begin(SaveLoadDataManager save, StageManager stages, StageType stage, int listedIndex, CampaignStageRoute? route)
    {
        game.SyncLiveRunStateForCheckpoint();
        game.AbortBossCinematicsForForfeit();
        game.LeaveForGood();
        Forget();
        game.FoldRunPlayTime();
        EmptyRun.ForgetPlace(save.Progress);
        EmptyRun.ForgetSession(save.ActiveRun);
        save.Checkpoints.Forget();
        (save.ActiveRun.campaignRoute, save.ActiveRun.normalStageIndex) = (null, listedIndex);
        stages.SetSelectedGameMode(GameModeType.Normal, saveImmediately: false);
        if (route is not null) stages.SetCampaignStageCheatRouteOverride(route);
        BeganRun = true;
        save.InitRuntimeDefaults(gold: 5, keys: 3, pickaxes: 10, clearStacks: true, resetBless: false, resetBingo: false, resetVitals: true, karmaPoints: 0, karmaGaugePoints: 0);
        save.BeginRun();
        game.BeginRunPlayTime();
        GameManager.ResetAllPlayersRunStartPassiveState();
        game.Stages.LayCurses();
        KarmaManager.Instance?.Goods.TryLiftCurses();
        ItemManager.Instance?.BootFromSave(true);
        game.SetState(GameManager.GameState.InRun);
        FixedCanvasManager.InstanceOrNone?.SetPanelForState(game.CurrentState);
        game.Stages.Begin(stage);
        game.StartSavedRoom();
        KarmaManager.Instance?.ConsumePendingGrantsAtRunStartAsync().Watch("taking what waits for the run");
        Log.Info($"[Cheat] jumped to {stage}. route={route?.chapterId}:{route?.difficulty}:{route?.stageIndex}");
    }

    void GoOn(CampaignStageRoute route, StageManager stages)
    {
        if (route.stageIndex + 1 < stages.CampaignCatalog?.GetChapter(route.chapterId)?.GetStageCount(route.difficulty))
            ToCampaignStage(new() { chapterId = route.chapterId, difficulty = route.difficulty, stageIndex = route.stageIndex + 1 });
        else Log.Info($"[Cheat] local campaign route reached last stage. route={route.chapterId}:{route.difficulty}:{route.stageIndex}");
    }

    /// <summary>For those who read logs; null when nothing is in its way.</summary>
    string? WhyNotClear(SaveLoadDataManager save) =>
        !IsPlayed ? $"invalid_state:{game.CurrentState}"
        : game.CurrentState == GameManager.GameState.InRun && !save.ActiveRun.runInProgress ? "run_not_in_progress"
        : save.CurrentGameMode != GameModeType.Normal ? null
        : save.CurrentStageIndex < 0 ? "normal_stage_index_missing"
        : save.CurrentStage != StageType.Tutorial && save.ActiveRun.runId.Length == 0 ? "normal_run_id_missing" : null;

    /// <summary>Where the jump has failed the way leads home.</summary>
    void Cover(Action arrive)
    {
        game.onTransition = true;
        Bgm.FadeOut(MusicSeconds);
        if (TransitionCanvasManager.Instance is { } covers) covers.TransitionOnly(arrive, HoldSeconds, TransitionType.Scroll, postAction: Arrive);
        else
        {
            arrive();
            Arrive();
        }

        void Arrive()
        {
            game.onTransition = false;
            if (game.CurrentRoom is not { IsAlive: true }) game.RoomFailure.Abort(0, 0, null, "jump_failed");
        }
    }
}
