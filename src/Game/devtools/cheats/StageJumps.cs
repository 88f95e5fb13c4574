using Audio.BGM;
using Engine;

/// <summary>Brings a developer anywhere in the game without playing. Whoever isn't one goes nowhere.</summary>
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

    /// <summary>What begins where a jump has led.</summary>
    public JumpedRun Run { get; } = new(game);

    bool IsPlayed => game.CurrentState is GameManager.GameState.InRun or GameManager.GameState.Tutorial;

    // Inside a run, which goes on as it is.

    /// <summary>To the last floor of the stage. Who is there already stays.</summary>
    public void ToBoss()
    {
        if (
            !CanJump(out SaveLoadDataManager save, out StageManager stages)
            || !IsPlayed
            || game.ActivePlayer is not { CurrentHp: > 0 }
            || stages.CurrentStageData is not { roomSequence.Count: >= 2 and var floors }
            || save.CurrentFloorInStage >= floors - 1
            || stages.GetRoom(floors - 1) is not { instantiatedRoom.IsAlive: true } last
        )
            return;
        // Open settings would stop play on the boss's floor too.
        if (UIManager.Instance.CurrentOpenPopup is SettingsPopupUI settings)
            settings.Close();
        game.Floors.Leave(last, waitsForServer: true);
    }

    /// <summary>To the boss at that floor of a classic run, counted through all its stages.</summary>
    public void ToClassicCheckpoint(int floor)
    {
        if (
            !CanJump(out SaveLoadDataManager save, out StageManager stages)
            || !stages.IsClassicModeActive
            || game.CurrentState != GameManager.GameState.InRun
        )
            return;
        int segment = Math.Clamp(floor / StageManager.ClassicSegmentFloorCount, 1, ClassicSegments.Count) - 1;
        if (ClassicSegments.StageOf(segment) == save.CurrentStage)
            ToBoss();
        else
            Run.GoOn(save, stages, segment);
    }

    /// <summary>As if the stage had been won. After a jump to the campaign its next stage begins.</summary>
    public void ClearStage()
    {
        if (!CanJump(out SaveLoadDataManager save, out StageManager stages))
            return;
        if (stages.Settings.CheatRoute is { } route)
            GoOn(route, stages);
        else if (WhyNotClear(save) is { } reason)
        {
            Log.Warning($"[Cheat] clear current stage skipped: {reason}");
            PopupCanvasManager.Instance.ShowSystemMessage("cheat.clear.refused", SystemMessages.UsualSeconds);
        }
        else
            game.OnStageClear();
    }

    // Into another stage.

    /// <summary>On the first floor of a campaign stage.</summary>
    public void ToCampaignStage(CampaignStageRoute route)
    {
        if (!CanJump(out _, out StageManager stages))
            return;
        if (stages.CampaignCatalog.TryResolve(route, out _, out StageSetting? setting))
            Run.Begin(route, setting.stageType, followsChapter: true);
        else
            Log.Warning(
                "[Cheat] campaign stage jump route resolve failed. "
                    + $"route={route.chapterId}:{route.difficulty}:{route.stageIndex}"
            );
    }

    /// <summary>On the first floor of any stage, with the numbers that it has where it comes first.</summary>
    public void ToStage(StageType stage)
    {
        if (CanJump(out _, out _) && JumpedRun.Find(stage) is { } first)
            Run.Begin(first, stage, followsChapter: false);
    }

    /// <summary>A new run in the mode of that map.</summary>
    public void ToSpecialMap(StageType key)
    {
        if (!CanJump(out _, out StageManager stages))
            return;
        string? issue = "registry entry missing.";
        if (stages.TryGetSpecialMap(key, out SpecialMapRegistry.Entry? map) && map.Validate(out issue))
            Cover(() => Run.Begin(map));
        else
            Log.Warning($"[Cheat] special map jump failed: {issue} stage={key}");
    }

    /// <summary>To Hazel, as after a run.</summary>
    public void ToKarmaShop()
    {
        if (CanJump(out _, out _))
            Cover(() =>
            {
                Run.LeaveStage();
                game.Waking.Come(hasFallen: false);
            });
    }

    /// <summary>A new stay in the camp, without anything of what was played.</summary>
    public void ToFreshCamp()
    {
        if (CanJump(out _, out _))
            Cover(() =>
            {
                Run.LeaveStage();
                game.Home.LeftBehind = null;
                game.RestartRun(CampHub.Lobby);
            });
    }

    /// <summary>
    /// False for players, behind a cover, over the result of a run and in the practice room. The last two lead home by
    /// themselves.
    /// </summary>
    bool CanJump(out SaveLoadDataManager save, out StageManager stages)
    {
        save = SaveLoadDataManager.Instance;
        stages = StageManager.Instance;
        return CheatSettings.EnableCheatMenu
            && game is { onTransition: false, IsCharacterPracticeActive: false }
            && !TransitionCanvasManager.Instance.IsResultPanelVisible();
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

    /// <summary>For those who read logs; null when nothing is in its way.</summary>
    string? WhyNotClear(SaveLoadDataManager save) =>
        !IsPlayed ? $"invalid_state:{game.CurrentState}"
        : game.CurrentState == GameManager.GameState.InRun && !save.ActiveRun.runInProgress ? "run_not_in_progress"
        : save.CurrentGameMode != GameModeType.Normal ? null
        : save.CurrentStageIndex < 0 ? "normal_stage_index_missing"
        : save.CurrentStage != StageType.Tutorial && save.ActiveRun.runId.Length == 0 ? "normal_run_id_missing"
        : null;

    /// <summary>Where the jump has failed the way leads home.</summary>
    void Cover(Action build)
    {
        game.onTransition = true;
        Bgm.FadeOut(MusicSeconds);
        TransitionCanvasManager.Behind(build, HoldSeconds, Arrive);

        void Arrive()
        {
            game.onTransition = false;
            if (game.CurrentRoom is not { IsAlive: true })
                game.RoomFailure.Abort(floor: 0, next: 0, failed: null, "jump_failed");
        }
    }
}
