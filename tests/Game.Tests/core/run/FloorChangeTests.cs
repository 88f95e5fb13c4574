/*
 * Plays a ten-floor stage to check the way from room to room, the end of the stage and the ways
 * home when something goes wrong. xUnit makes a new instance for each test, so each one has its
 * own driver, already waiting in the first room. MoveToNextFloor begins a way that goes on while
 * the driver steps the game, and it is over when Run.onTransition falls, which is what GoDown
 * waits for. Floors count from 0, so the boss is on floor 9. Writing currentFloorInStage into the
 * save lets a test skip floors, because the next way starts from that number.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>Plays through the stage that opens by itself.</summary>
public sealed class FloorChangeTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("stage");

    public FloorChangeTests() => _driver.WaitForRoom();

    /// <summary>
    /// Read anew on each access, so a test works with the instance that is there at that moment.
    /// </summary>
    static GameManager Run => GameManager.Instance;
    static StageManager Stages => StageManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_hero_walks_from_the_first_floor_to_the_boss()
    {
        for (int floor = 0; floor < 10; floor++)
        {
            Assert.Equal((floor, floor), (Stages.CurrentFloorIndex, Run.CurrentRoom.roomData.floor));
            // The hero's own tile must belong to the current room, which shows that he was moved
            // along and not just the floor number.
            Assert.Same(Run.CurrentRoom, Run.ActivePlayer.ThisGrid.GridTile.Object.GetInParents<RoomController>());
            // All other rooms are switched off, and cost nothing.
            Assert.Equal(
                Run.CurrentRoom.Object,
                Assert.Single(Enumerable.Range(0, 10).Select(other => Stages.GetRoom(other)?.instantiatedRoom), room =>
                    room is { IsActive: true }
                )
            );
            // Ten rooms need nine ways, and the loop ends with the hero standing on floor 9.
            if (floor < 9)
                GoDown();
        }
        Assert.Equal(RoomType.Boss, Run.CurrentRoom.roomData.roomType);
        // Nine floors, 0 to 8, lie behind him. The boss room isn't cleared here and doesn't count.
        Assert.Equal(9, Save.BestFloors.Of(StageType.Prison, 1_010_000));
    }

    [Fact]
    public void The_way_down_happens_behind_a_cover_and_in_its_order()
    {
        var told = new List<string>();
        EventManager events = _driver.Find<EventManager>();
        events.OnRoomExit += room => told.Add($"exit {room.floor}");
        events.OnRoomEnter += room =>
            told.Add($"enter {room.floor} covered={TransitionCanvasManager.Instance.IsCovered}");
        events.OnRoomStart += room =>
            told.Add($"start {room.floor} covered={TransitionCanvasManager.Instance.IsCovered}");
        Run.MoveToNextFloor();
        // The second call comes while the first way is under way and must do nothing. Otherwise
        // the floor would be 2 and a second exit would be told.
        Run.MoveToNextFloor();
        // No step was made since the calls, so the save has moved on before the cover closes.
        Assert.Equal(1, Save.CurrentFloorInStage);
        _driver.StepUntil(() => !Run.onTransition, 10);
        Assert.Equal(["exit 0", "enter 1 covered=True", "start 1 covered=False"], told);
    }

    /// <summary>Foes sleep until the hero does something, and a key from the last room isn't meant for them.</summary>
    [Theory]
    [InlineData(true, GameManager.RoomPhase.Entry)]
    [InlineData(false, GameManager.RoomPhase.Active)]
    public void A_key_that_is_held_on_the_way_charges_below_unless_it_was_down_before(
        bool wasDownBefore,
        GameManager.RoomPhase phase
    )
    {
        if (wasDownBefore)
            _driver.KeyDown(Key.W);
        // One step lets the game see the key as held before the way begins.
        _driver.Step();
        Run.MoveToNextFloor();
        _driver.Run(1.5f);
        // Here the key goes down in the midst of the way, so it counts as a new press and wakes
        // the room: the phase is Active instead of Entry.
        if (!wasDownBefore)
            _driver.KeyDown(Key.W);
        _driver.StepUntil(() => !Run.onTransition, 10);
        _driver.Run(0.5f);
        Assert.Equal(phase, Run.CurrentRoomPhase);
    }

    [Fact]
    public void Money_that_still_flies_to_him_comes_along()
    {
        int before = Save.Runtime.inventory.gold;
        ItemEntity.Drop(
            _driver.Content.Get<Item>("GoldCoin"),
            Run.CurrentRoom,
            Run.ActivePlayer.ThisGrid.vector3Pos + new Vector3(0, 3, 0),
            "a pot"
        );
        // The coin hangs three units from the hero and the way begins at once, with no step for it
        // to land. Its 5 gold must reach him all the same.
        GoDown();
        Assert.Equal(before + 5, Save.Runtime.inventory.gold);
    }

    [Fact]
    public void Poison_fells_nobody_on_his_way_down()
    {
        Player hero = Run.ActivePlayer;
        // With one point of health and no shield, a single tick of poison would kill him.
        hero.HealthSystem.SetCurrentHealth(1, 0);
        hero.ConditionHandler.AddEffect(StatusType.Poison, 0, null, this);
        GoDown();
        // The poison must still be on him. A way that simply cured him would pass the check of his
        // health but not this one.
        Assert.Equal((1, true), (hero.CurrentHp, hero.ConditionHandler.HasStatus(StatusType.Poison)));
    }

    [Fact]
    public void Whoever_goes_home_leaves_the_fight_and_his_old_self_behind()
    {
        GoDown();
        Assert.NotEmpty(Run.CurrentRoom.SpawnedEnemies);
        // Kept so that the old hero can be asked after the way home, when ActivePlayer is already
        // another one.
        Player left = Run.ActivePlayer;
        List<int> exits = [];
        // Listening starts after the way down, so just the exit from floor 1 is expected.
        _driver.Find<EventManager>().OnRoomExit += room => exits.Add(room.floor);
        // An open popup shows at the end that going home closes it as well.
        Popups.Open<GiveUpPopup>();
        Run.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        _driver.StepUntil(() => !Run.Home.IsUnderWay, maxSeconds: 10);
        Assert.Equal([1], exits);
        Assert.Empty(_driver.FindAll<Enemy>());
        Assert.Equal(Run.ActivePlayer, Assert.Single(_driver.FindAll<Player>()));
        Assert.Equal((false, null), (left.IsAlive, UIManager.Instance.CurrentOpenPopup));
    }

    /// <summary>As when the server refuses a run that is under way.</summary>
    [Fact]
    public void Who_is_sent_home_on_his_way_down_never_arrives_there()
    {
        Run.MoveToNextFloor();
        // Half a second in, he has left the first room and hasn't arrived in the next one. The
        // listeners come after that, so they hear what follows the recall.
        _driver.Run(0.5f);
        List<RoomType> told = [];
        _driver.Find<EventManager>().OnRoomEnter += room => told.Add(room.roomType);
        _driver.Find<EventManager>().OnRoomStart += room => told.Add(room.roomType);
        Run.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        _driver.Run(8);
        // One entry is for OnRoomEnter and one for OnRoomStart, both of the lobby. Eight seconds
        // give the broken way time to arrive if it were still running.
        Assert.Equal([RoomType.Lobby, RoomType.Lobby], told);
    }

    /// <summary>
    /// A developer's key can come before the first room, with the floor of an older run still in the save.
    /// </summary>
    [Fact]
    public void Nobody_goes_on_who_has_not_come_in_yet()
    {
        // The room is taken away, the save says floor 3 and the stage is emptied, which together
        // give the state before a first room.
        Run.CurrentRoom = null;
        Save.Progress.currentFloorInStage = 3;
        Stages.Clear();
        Run.MoveToNextFloor();
        // The floor stays 3 instead of 4, no way begins, and a room that was never entered isn't
        // treated as one that failed.
        Assert.Equal((3, false, false), (Save.CurrentFloorInStage, Run.onTransition, Run.RoomFailure.IsUnderWay));
    }

    [Fact]
    public void A_game_that_is_closed_finds_the_same_rooms_again()
    {
        GoDown();
        string[] before = Layouts();
        // The snapshot has to come before BuildFromSave, which builds the stage from what the save
        // holds.
        Save.CapturePersistedActiveRunSnapshotPublic();
        Stages.BuildFromSave();
        Run.StartSavedRoom();
        _driver.WaitForRoom();
        Assert.Equal((1, 1), (Stages.CurrentFloorIndex, Run.CurrentRoom.roomData.floor));
        // Ten equal prefab names show that the rooms were taken from the save and not drawn again.
        Assert.Equal(before, Layouts());
    }

    [Fact]
    public void Behind_the_last_floor_the_stage_ends()
    {
        bool isCleared = false;
        Run.StageCleared += () => isCleared = true;
        // The hero still stands on floor 0, but the save says 9, so the next floor would be the
        // eleventh.
        Save.Progress.currentFloorInStage = 9;
        Run.MoveToNextFloor();
        // No step lies between the call and this check: the stage is cleared within the call, and
        // the hero stays in his room.
        Assert.True(isCleared);
        Assert.Equal(0, Run.CurrentRoom.roomData.floor);
    }

    [Fact]
    public void A_beaten_boss_ends_the_stage_also_when_the_hero_falls_or_just_waits()
    {
        int clears = 0;
        Run.StageCleared += () => clears++;
        Assert.False(Run.IsCurrentFloorFinalContentFloor());
        EnterBossRoom();
        // In the boss room with the boss alive, the floor is the final one, but a death there is
        // still a defeat.
        Assert.Equal(
            (true, false),
            (Run.IsCurrentFloorFinalContentFloor(), Run.ShouldResolveCurrentBossRoomDeathAsClear())
        );
        _driver.ClearRoom();
        Assert.True(Run.ShouldResolveCurrentBossRoomDeathAsClear());
        double won = _driver.Game.Clock.Time;
        _driver.StepUntil(() => clears > 0, 20);
        // Without any input the stage ends by itself about three seconds after the boss was
        // beaten, with a tenth of a second allowed either way.
        Assert.Equal(3, _driver.Game.Clock.Time - won, 0.1);
        Assert.Equal(1, clears);
    }

    /// <summary>He has risen once before, so nobody asks him.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whoever_goes_down_with_the_last_boss_has_won_but_not_who_gives_up(bool isGivenUp)
    {
        EnterBossRoom();
        Player hero = Run.ActivePlayer;
        hero.ResurrectionAvailable = false;
        // The order matters: here the hero falls first and the room is cleared after him. Who
        // gives up does so in a room that is already cleared.
        if (!isGivenUp)
            hero.HealthSystem.TakeDamage(Fighters.Hit(100_000));
        _driver.ClearRoom();
        if (isGivenUp)
            Run.GiveUpFromSettingsToKarmaShop();
        ResultPanel results = TransitionCanvasManager.Instance.resultPanel;
        // The wait for the right button is the check. Giving up shows the defeat side even though
        // the boss is beaten.
        Button goOn = isGivenUp ? results.defeatConfirmButton : results.victoryConfirmButton;
        _driver.StepUntil(() => goOn is { IsActive: true, isPressable: true }, 10);
    }

    [Fact]
    public void The_result_waits_for_a_player_who_has_paused_as_his_hero_fell()
    {
        Run.ActivePlayer.ForceKill();
        // Pausing in the same moment as the fall, before any step, puts the pause ahead of the
        // result.
        _driver.Press(Key.Escape);
        _driver.Run(5);
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        Assert.Equal((true, false), (Popups.Get<SettingsPopupUI>().IsOpen, covers.IsCovered));
        // The second press closes the settings, and the result must follow within a second.
        _driver.Press(Key.Escape);
        _driver.StepUntil(covers.IsResultPanelVisible, 1);
    }

    /// <summary>Such an end is no victory, and no defeat either.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_room_that_is_missing_leads_home(bool hasNoRooms)
    {
        bool isCleared = false;
        Run.StageCleared += () => isCleared = true;
        // Two ways to have no next room: the stage has no sequence left, or the room that was
        // built is gone and can't be made again.
        if (hasNoRooms)
            Stages.CurrentStageData.roomSequence.Clear();
        else
        {
            LostRooms.Lose();
            Stages.GetRoom(1).instantiatedRoom?.Destroy();
        }
        Run.MoveToNextFloor();
        _driver.StepUntil(() => !Run.onTransition, 30);
        Assert.Equal(
            (false, GameManager.GameState.Camp, RoomType.Lobby, false),
            (isCleared, Run.CurrentState, Run.CurrentRoom.roomData.roomType, Save.ActiveRun.runInProgress)
        );
        // Single also checks that the failure is logged once and not again on the way home.
        Assert.Contains("next room is missing", Assert.Single(_driver.Log.Errors));
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void A_room_that_goes_while_the_hero_is_on_his_way_leads_home()
    {
        Run.MoveToNextFloor();
        // The way has begun with its room in place, so the loss has to be noticed later than a
        // check at the start could.
        Stages.GetRoom(1).instantiatedRoom.Destroy();
        _driver.StepUntil(() => Run is { onTransition: false, CurrentState: GameManager.GameState.Camp }, 30);
        Assert.Contains("next room is missing", Assert.Single(_driver.Log.Errors));
        _driver.Log.Errors.Clear();
        // Otherwise the server's notices would come in the midst of the way that he goes next.
        Run.onTransition = true;
        Assert.False(Run.Floors.IsUnderWay);
    }

    [Fact]
    public void Nobody_is_between_two_floors_once_their_scene_has_gone()
    {
        Run.MoveToNextFloor();
        Assert.True(Run.Floors.IsUnderWay);
        _driver.Game.Scenes.Load("playground");
        _driver.Run(2);
        // onTransition is set by hand to show that IsUnderWay doesn't follow that flag alone. The
        // same is done above after a missing room.
        Run.onTransition = true;
        Assert.False(Run.Floors.IsUnderWay);
    }

    [Fact]
    public void A_hero_far_too_strong_takes_half_the_damage()
    {
        Player hero = Run.ActivePlayer;
        // Refresh makes the call first and reads the multiplier afterwards, since tuple parts are
        // evaluated from left to right. Without the boost he takes full damage.
        Assert.Equal((false, 1), Refresh());
        hero.AttributeSystem.AddModifier(
            StatType.Attack,
            new(1000, ModifierType.Percent, this, StatModifierLayer.Meta)
        );
        Assert.Equal((true, 0.5f), Refresh());
        // The boost to his attack is still there. The halving goes because no run is in progress
        // any more.
        Save.ActiveRun.runInProgress = false;
        Assert.Equal((false, 1), Refresh());

        (bool, float) Refresh() =>
            (
                Run.RefreshRecommendedPowerDamageReduction(hero, StageType.Prison),
                hero.AttributeSystem.GetIncomingDamageMultiplier()
            );
    }

    /// <summary>
    /// Waits for the end of the way, not for a certain floor, so callers that care about the floor
    /// check it themselves.
    /// </summary>
    void GoDown()
    {
        Run.MoveToNextFloor();
        _driver.StepUntil(() => !Run.onTransition, 10);
    }

    /// <summary>
    /// The save says 8, so one way leads from wherever he stands straight to floor 9.
    /// </summary>
    void EnterBossRoom()
    {
        Save.Progress.currentFloorInStage = 8;
        GoDown();
    }

    /// <summary>
    /// A missing room gives "none" and keeps its place, so that an entry's index remains its floor.
    /// </summary>
    static string[] Layouts() =>
        [.. Enumerable.Range(0, 10).Select(floor => Stages.GetRoom(floor)?.PrefabName ?? "none")];
}
