using Audio.BGM;
using Engine;

/// <summary>Brings a developer anywhere in the game without playing. For players nothing happens.</summary>
public sealed class StageJumps(GameManager game)
{
    const float HoldSeconds = 0.5f,
        MusicSeconds = 0.5f;

    /// <summary>The stages whose first floor can be chosen.</summary>
    public static IReadOnlyList<StageType> Stages { get; } =
    [
        StageType.Prison,
        StageType.Sewer,
        StageType.Library,
        StageType.Kitchen,
        StageType.Training,
        StageType.Harbor,
        StageType.ClockTower,
        StageType.Garden,
        StageType.Cethedral,
        StageType.Gate,
    ];

    /// <summary>Begins the runs that jumps lead to.</summary>
    public JumpedRun Run { get; } = new(game);

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    bool IsPlayed => game.CurrentState is GameManager.GameState.InRun or GameManager.GameState.Tutorial;

    /// <summary>
    /// False for players, behind a cover, over the result of a run and in the practice room. The last two lead home by
    /// themselves.
    /// </summary>
    bool CanJump =>
        CheatSettings.EnableCheatMenu
        && game is { onTransition: false, IsCharacterPracticeActive: false }
        && !TransitionCanvasManager.Instance.Results.IsShown;

    // Inside a run, which goes on as it is.

    /// <summary>To the last floor of the stage. A hero who is there already stays.</summary>
    public void ToBoss()
    {
        StageManager stages = StageManager.Instance;
        if (
            !CanJump
            || !IsPlayed
            || game.ActivePlayer is not { CurrentHp: > 0 }
            || stages.CurrentStageData is not { roomSequence.Count: var floors }
            || Save.CurrentFloorInStage >= floors - 1
            || stages.GetRoom(floors - 1) is not { instantiatedRoom.IsAlive: true } last
        )
            return;
        // Open settings would stop play on the boss's floor too.
        if (UIManager.Instance.CurrentOpenPopup is SettingsPopupUI settings)
            settings.Close();
        game.Floors.Leave(last, waitsForServer: true);
    }

    /// <summary>To a boss of a classic run.</summary>
    /// <param name="floor">The boss's floor, counted through all stages of the run.</param>
    public void ToClassicCheckpoint(int floor)
    {
        StageManager stages = StageManager.Instance;
        if (!CanJump || !stages.IsClassicModeActive || game.CurrentState != GameManager.GameState.InRun)
            return;
        int segment = Math.Clamp(floor / StageManager.ClassicSegmentFloorCount, 1, ClassicSegments.Count) - 1;
        if (ClassicSegments.StageOf(segment) == Save.CurrentStage)
            ToBoss();
        else
            Run.GoOn(Save, stages, segment);
    }

    /// <summary>
    /// Ends the stage as if it had been won. After a jump into a campaign stage, the next one of its chapter begins.
    /// </summary>
    public void ClearStage()
    {
        if (!CanJump)
            return;
        StageManager stages = StageManager.Instance;
        if (stages.Settings.CheatRoute is { } route)
            GoOn(route, stages);
        else if (WhyNotClear() is { } reason)
        {
            Log.Warning($"[Cheat] clear current stage skipped: {reason}");
            SystemMessages.Refuse("cheat.clear.refused");
        }
        else
            game.OnStageClear();
    }

    // Into another stage.

    /// <summary>To the first floor of a campaign stage.</summary>
    public void ToCampaignStage(CampaignStageRoute route)
    {
        if (!CanJump)
            return;
        if (StageManager.Instance.CampaignCatalog.TryResolve(route, out _, out StageSetting? setting))
            Run.Begin(route, setting.stageType, followsChapter: true);
        else
            Log.Warning(
                "[Cheat] campaign stage jump route resolve failed. "
                    + $"route={route.chapterId}:{route.difficulty}:{route.stageIndex}"
            );
    }

    /// <summary>To the first floor of any stage, as hard as where the campaign has it for the first time.</summary>
    public void ToStage(StageType stage)
    {
        if (CanJump && JumpedRun.Find(stage) is { } first)
            Run.Begin(first, stage, followsChapter: false);
    }

    /// <summary>To a special map, in a new run of its mode.</summary>
    public void ToSpecialMap(StageType key)
    {
        if (!CanJump)
            return;
        string? issue = "registry entry missing.";
        if (StageManager.Instance.TryGetSpecialMap(key, out SpecialMapRegistry.Entry? map) && map.Validate(out issue))
            Cover(() => Run.Begin(map));
        else
            Log.Warning($"[Cheat] special map jump failed: {issue} stage={key}");
    }

    /// <summary>To Hazel, as after a run.</summary>
    public void ToKarmaShop()
    {
        if (CanJump)
            Cover(() =>
            {
                Run.LeaveStage();
                game.Waking.Come(hasFallen: false);
            });
    }

    /// <summary>To the camp, without anything of the run that was played.</summary>
    public void ToFreshCamp()
    {
        if (CanJump)
            Cover(() =>
            {
                Run.LeaveStage();
                game.Home.LeftBehind = null;
                game.RestartRun(CampHub.Lobby);
            });
    }

    void GoOn(CampaignStageRoute route, StageManager stages)
    {
        if (route.stageIndex + 1 < stages.CampaignCatalog.GetChapter(route.chapterId)?.GetStageCount(route.difficulty))
            ToCampaignStage(
                new()
                {
                    chapterId = route.chapterId,
                    difficulty = route.difficulty,
                    stageIndex = route.stageIndex + 1,
                }
            );
        else
            Log.Info(
                "[Cheat] local campaign route reached last stage. "
                    + $"route={route.chapterId}:{route.difficulty}:{route.stageIndex}"
            );
    }

    /// <summary>Says for the log why the stage can't be cleared now; null if it can.</summary>
    string? WhyNotClear()
    {
        if (!IsPlayed)
            return $"invalid_state:{game.CurrentState}";
        if (game.CurrentState == GameManager.GameState.InRun && !Save.ActiveRun.runInProgress)
            return "run_not_in_progress";
        // Only a normal run has a place in the campaign and is known to the server by its id.
        if (Save.CurrentGameMode != GameModeType.Normal)
            return null;
        if (Save.CurrentStageIndex < 0)
            return "normal_stage_index_missing";
        return Save.CurrentStage != StageType.Tutorial && Save.ActiveRun.runId.Length == 0
            ? "normal_run_id_missing"
            : null;
    }

    void Cover(Action build)
    {
        Passage.Lead(game, build, HoldSeconds);
        Bgm.FadeOut(MusicSeconds);
    }
}
