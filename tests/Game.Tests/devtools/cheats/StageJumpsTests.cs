/*
 * Jumps from the camp to stages, bosses, special maps, campaign stages and classic floors, partly
 * by the panel and partly by calling the game manager, and checks where the hero ends and what the
 * save says. The usual path is a jump, then Arrive, then a look at save and room, often with
 * CanWalk to prove that the hero is not stuck. Jumps go on over many frames, so nothing about the
 * goal may be read before Arrive returns.
 */
using Engine;
using Xunit;

/// <summary>From the camp, as a developer finds the game.</summary>
public sealed class StageJumpsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game", isDeveloper: true);

    /// <summary>
    /// Up to 30 seconds are given to reach the camp, since the tests start their jumps from there.
    /// </summary>
    public StageJumpsTests() => _driver.StepUntil(() => Whereabouts.IsInCamp, 30);

    static GameManager Run => GameManager.Instance;
    static StageManager Stages => StageManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_stage_begins_with_its_own_numbers_and_its_boss_is_one_more_jump()
    {
        // Given before the jump, to see that the hero carries his blessings into the stage.
        Run.ActivePlayer.currentPlayerBlesses.AddBlessing(new BlessInstance(Blessing(), 1));
        Run.CheatJumpToStageFirstFloor(StageType.Library);
        Arrive();
        Assert.Equal(
            (StageType.Library, 0, StageType.Library),
            (Save.CurrentStage, Save.CurrentFloorInStage, Stages.Settings.OfRun.stageType)
        );
        // Compared by the number of the item, as the blessing may be held in another instance.
        Assert.True(Run.ActivePlayer.currentPlayerBlesses.HasBless(Blessing().itemID));
        Popups.Open<SettingsPopupUI>(); // Play stands still, and a jump goes on all the same.
        _driver.Run(1);
        Run.CheatJumpToBossFloor();
        Arrive();
        Assert.Null(UIManager.Instance.CurrentOpenPopup);
        Assert.Equal((RoomType.Boss, 9), (Run.CurrentRoom.roomData.roomType, Save.CurrentFloorInStage));
        // A jump to the boss from the boss's own room must start no transition and keep this same
        // room.
        RoomController? boss = Run.CurrentRoom;
        Run.CheatJumpToBossFloor();
        Assert.Equal((false, boss), (Run.onTransition, Run.CurrentRoom));
    }

    [Fact]
    public void The_panel_leads_to_every_first_floor_and_every_boss()
    {
        CampaignChapterDefinition second = Stages.CampaignCatalog.GetChapter("main_002");
        // Several stages of the chapter may share a type, so each type is tried once. An index
        // without a setting gives None, which the jump below would then be asked for.
        IEnumerable<StageType> regions = Enumerable
            .Range(0, second.GetStageCount(CampaignDifficulty.Normal))
            .Select(index =>
                second.TryGetStageSetting(CampaignDifficulty.Normal, index, out StageSetting? own)
                    ? own.stageType
                    : StageType.None
            )
            .Distinct();
        foreach (StageType stage in StageJumps.Stages.Concat(regions))
        {
            // The key is pressed only if the panel is closed, so this works whether or not the
            // last jump left it open.
            _driver.PressInPanel(Key.F9, "cheat.first_floor", stage);
            Arrive();
            Assert.Equal((stage, 0), (Save.CurrentStage, Save.CurrentFloorInStage));
            Assert.True(CanWalk(), $"Nobody can walk in {stage}.");
            _driver.PressInPanel(Key.F9, "cheat.boss");
            Arrive();
            Assert.Equal(RoomType.Boss, Run.CurrentRoom.roomData.roomType);
            // The boss may hold the hero during its entrance, which CanWalk waits out.
            Assert.True(CanWalk(), $"Nobody can walk to the boss of {stage}.");
        }
    }

    [Theory]
    [InlineData("cheat.first_floor", StageType.Library)]
    [InlineData("cheat.map.ice", StageType.IcePuzzle)]
    public void News_that_lie_open_in_the_camp_hold_nobody_in_a_run(string jump, StageType stage)
    {
        // Somebody new is told less.
        Save.Server.deathCount = 10;
        Save.Server.highestNormalStageCleared = 1;
        // Tells the camp that it stands, now that the save holds the deaths and the cleared stage
        // set above.
        Run.Arrival.CampStands();
        NewContentPopup news = PopupCanvasManager.Instance.newContent;
        // The news must really be open before the jump, or the test would prove nothing.
        _driver.StepUntil(() => news.IsActive, 3);
        _driver.PressInPanel(Key.F9, jump, stage);
        Arrive();
        Assert.Equal((stage, false), (Save.CurrentStage, news.IsActive));
        Assert.True(CanWalk());
    }

    /// <summary>A run that was paid for must not be won by jumping over it.</summary>
    [Fact]
    public void Nothing_that_is_won_after_a_jump_counts()
    {
        // Sets up a run with an id and a campaign route, so that the jump has something to take
        // away.
        Save.EnsureClientRunSessionForNormalRun(0, "test");
        Save.ActiveRun.campaignRoute = new() { chapterId = StageManager.FirstChapterId };
        Run.CheatJumpToStageFirstFloor(StageType.Sewer);
        Arrive();
        Assert.Equal(("", null), (Save.ActiveRun.runId, Save.ActiveRun.campaignRoute));
        Run.CheatJumpToBossFloor();
        Arrive();
        Run.CheatClearCurrentStage();
        // The clear is turned down because the jump emptied the run id, and this warning is the
        // trace of it.
        Assert.Contains(_driver.Log.Warnings, line => line.Contains("normal_run_id_missing"));
        // Read just before the end of the run, so that only what GameClear does is compared.
        int deaths = Save.Server.deathCount;
        Run.GameClear();
        _driver.Run(1);
        // As nothing was won, the highest cleared stage stays at -1, the deaths stay as they were
        // and the Sewer has no best floor.
        Assert.Equal(
            (-1, deaths, 0),
            (Save.Server.highestNormalStageCleared, Save.Server.deathCount, Save.BestFloors.Of(StageType.Sewer))
        );
    }

    [Fact]
    public void The_clear_of_a_campaign_stage_leads_on_along_its_chapter()
    {
        CampaignChapterDefinition chapter = Stages.CampaignCatalog.GetChapter("main_002");
        // Stages count from 0. In a chapter of five, last is 4: the jump goes to 3, the first
        // clear leads to 4, and the second has nowhere to go.
        int last = chapter.GetStageCount(CampaignDifficulty.Normal) - 1;
        Run.CheatJumpToCampaignStageFirstFloor(new() { chapterId = "main_002", stageIndex = last - 1 });
        Arrive();
        // The left tuple is evaluated first, so own is filled before the right one compares it
        // with the settings of the run.
        Assert.Equal(
            (chapter.TryGetStageSetting(CampaignDifficulty.Normal, last - 1, out StageSetting? own), null),
            (Stages.Settings.OfRun == own, Stages.NormalStages.IndexOfRun)
        );
        Run.CheatClearCurrentStage();
        Arrive();
        Assert.Equal(last, Stages.Settings.CheatRoute.stageIndex);
        RoomController? room = Run.CurrentRoom;
        Run.CheatClearCurrentStage();
        // Checked at once, without Arrive: after the last stage no new room may replace this one.
        Assert.Equal(room, Run.CurrentRoom);
        Run.TransitionToKarmaShop();
        Arrive();
        // The karma shop ends the jumped run, so neither route nor jump may linger.
        Assert.Equal(
            (RoomType.KarmaShop, null, false),
            (Run.CurrentRoom.roomData.roomType, Stages.Settings.CheatRoute, Run.Jumps.Run.IsUnderWay)
        );
    }

    [Fact]
    public void Every_special_map_can_be_walked_in()
    {
        const int Rest = 10;
        // A clock that carried this time over would show at least 10 seconds, while the check
        // below allows 9 at most.
        _driver.Run(Rest); // Time in the camp belongs to no run.
        foreach (SpecialMapRegistry.Entry map in Stages.specialMapRegistry.entries)
        {
            // Two maps have a text of their own, and the others share one that is filled with the
            // key.
            _driver.PressInPanel(
                Key.F9,
                map.key switch
                {
                    StageType.Sokoban => "cheat.map.boxes",
                    StageType.IcePuzzle => "cheat.map.ice",
                    _ => "cheat.map",
                },
                map.key
            );
            Arrive();
            Assert.Equal((map.key, map.gameMode), (Save.CurrentStage, Save.CurrentGameMode));
            Assert.InRange(Run.PlayClock.Seconds, 0, Rest - 1);
            Assert.True(CanWalk(), $"Nobody can walk in {map.key}.");
        }
    }

    [Fact]
    public void Whoever_has_fallen_rises_at_the_goal()
    {
        Run.CheatJumpToStageFirstFloor(StageType.Prison);
        Arrive();
        Run.ActivePlayer.HealthSystem.ForceKill();
        // The offer to rise must stand fully open before the jump, so that the jump has both a
        // dead hero and a popup to deal with.
        _driver.StepUntil(
            () => UIManager.Instance is { CurrentOpenPopup: ResurrectPopupUI, IsTransitioning: false },
            10
        );
        Run.CheatJumpToStageFirstFloor(StageType.Garden);
        Arrive();
        // Time for a late popup or a late death to show itself.
        _driver.Run(5);
        Assert.Equal(
            (StageType.Garden, false, null),
            (Save.CurrentStage, Run.ActivePlayer.IsDie, UIManager.Instance.CurrentOpenPopup)
        );
        Assert.True(CanWalk());
    }

    [Theory]
    [InlineData(StageType.Garden)]
    [InlineData(StageType.RedCanyon)]
    [InlineData(StageType.IcePuzzle)]
    public void A_run_that_is_left_leads_where_a_developer_has_chosen(StageType stage)
    {
        // The choice decides where the way home ends, so it must be made before the return begins.
        CheatSettings.SetBootStageOverride(stage);
        Run.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        // Arrive does not ask which room it sees and might accept the one being left, so the way
        // home has to end first.
        _driver.StepUntil(() => !Run.Home.IsUnderWay, 10);
        Arrive();
        _driver.Run(3);
        Assert.Equal(
            (stage, GameManager.GameState.InRun, null),
            (Save.CurrentStage, Run.CurrentState, UIManager.Instance.CurrentOpenPopup)
        );
        // Without the choice the same return must end in the camp, which also leaves no setting
        // behind for other tests.
        CheatSettings.ClearBootStageOverride();
        Run.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        _driver.StepUntil(() => !Run.Home.IsUnderWay, 10);
        Assert.Equal(GameManager.GameState.Camp, Run.CurrentState);
    }

    /// <summary>The room in which the hero stands is no goal: told that it ends, it would stay dead.</summary>
    [Fact]
    public void In_a_classic_run_each_boss_is_one_jump_away()
    {
        StageEntry.Begin(GameModeType.Classic);
        Arrive();
        // The order goes back as well as forward, and ends at 40 so that the last jump below aims
        // at the floor where the hero stands.
        foreach (int floor in (int[])[30, 10, 40])
        {
            Run.CheatJumpToClassicCheckpointFloor(floor);
            Arrive();
            Assert.Equal(
                (RoomType.Boss, floor),
                (Run.CurrentRoom.roomData.roomType, Stages.GetDisplayedCurrentFloor())
            );
        }
        // The phase must be the same after the idle jump: a room that was told to end would show
        // another.
        GameManager.RoomPhase phase = Run.CurrentRoomPhase;
        Run.CheatJumpToClassicCheckpointFloor(40);
        Assert.Equal((false, phase), (Run.onTransition, Run.CurrentRoomPhase));
    }

    /// <summary>Covers and results lie in front of all that players see.</summary>
    [Fact]
    public void Over_the_result_of_a_run_the_panel_can_be_closed()
    {
        Run.CheatJumpToStageFirstFloor(StageType.Prison);
        Arrive();
        Run.GameClear();
        // The result has to be in sight first, since the panel is to be opened over it.
        _driver.StepUntil(() => TransitionCanvasManager.Instance.IsResultPanelVisible(), 10);
        _driver.Press(Key.F9);
        _driver.Run(1);
        // Pressed by a click on its place instead of a call, so a result lying in front would keep
        // the panel open.
        _driver.Click(_driver.Find<CheatScreen>().close);
        Assert.False(CheatManager.IsAnyPanelOpen);
    }

    [Fact]
    public void Players_go_nowhere()
    {
        // The game was started for a developer, so the right is withdrawn before the three ways
        // out of the camp are tried.
        _driver.Game.Application.IsDeveloper = false;
        Run.CheatJumpToStageFirstFloor(StageType.Library);
        Run.CheatJumpToSpecialMap(StageType.Sokoban);
        Run.TransitionToKarmaShop();
        Assert.Equal((GameManager.GameState.Camp, false), (Run.CurrentState, Run.onTransition));
    }

    static Bless Blessing() =>
        DataManager.Instance.ItemDB.GetItemsByCategory(ItemCategory.Blessing).OfType<Bless>().First();

    /// <summary>
    /// Waits until no transition runs, the hero stands on a grid and the room has a phase. It knows
    /// nothing of the goal, so a jump must have begun its transition by the time it returns, or the
    /// old room would do.
    /// </summary>
    void Arrive() =>
        _driver.StepUntil(
            () =>
                Run is { onTransition: false, ActivePlayer.ThisGrid: not null }
                && Run.CurrentRoomPhase != GameManager.RoomPhase.None,
            10
        );

    /// <summary>Tries for long enough to outlast the entrance of a boss.</summary>
    bool CanWalk()
    {
        // A round of four keys takes about 2 seconds, so there are about five rounds. The time is
        // checked only between rounds, and a round that has begun is finished.
        const float LongestSeconds = 10,
            SecondsForAStep = 0.5f;
        Grid? start = Run.ActivePlayer.ThisGrid;
        for (double end = _driver.Game.Clock.RealTime + LongestSeconds; _driver.Game.Clock.RealTime < end; )
            foreach (Key key in (Key[])[Key.W, Key.A, Key.S, Key.D])
            {
                _driver.Press(key);
                _driver.Run(SecondsForAStep);
                // Any grid other than the first is enough. A hero who is on no grid for a moment
                // does not count as having moved.
                if (Run.ActivePlayer.ThisGrid is { } now && now != start)
                    return true;
            }
        return false;
    }
}
