/*
 * Plays through golden elevators and the secret rooms behind them in a running stage. A room is
 * prepared ahead of time, the progress holds its type and encounter number, and entering it turns
 * these into the current visit. FindElevator, TakeElevator, GoOn and Arrive move the hero and step
 * the game until he is there, while StayOnFloor covers the cases in which he must not get there.
 * The static properties read the managers anew at each use, so they follow the hero from room to
 * room.
 */
using Engine;
using Xunit;

public sealed class SecretRoomTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("stage");

    public SecretRoomTests()
    {
        _driver.Find<KarmaManager>().gradeTable = new() { requirements = [1000] }; // Cards would stop play.
        _driver.Run(1);
    }

    public void Dispose() => _driver.Dispose();

    static GameManager Run => GameManager.Instance;
    static StageManager Stages => StageManager.Instance;
    static ProgressSave Progress => SaveLoadDataManager.Instance.Progress;
    /// <summary>
    /// Null without a room and on floors that have no such portal, which is how the loops below
    /// know to go on.
    /// </summary>
    static Portal? Elevator => Run.CurrentRoom?.portals.Find(way => way.Type == PortalType.ToSpecificFloor);

    [Fact]
    public void A_golden_elevator_leads_to_the_secret_room_that_was_prepared()
    {
        FindElevator();
        RoomType prepared = Progress.preparedSecretRoomType;
        Assert.Contains(prepared, SideRooms.Candidates);
        // Encounters count from 1, so the first room prepared in a run has number 1.
        Assert.Equal(1, Progress.preparedSecretRoomEncounterId);
        TakeElevator();
        Assert.Equal((prepared, true), (Run.CurrentRoom.roomData.roomType, Progress.inSecretRoom));
        // The hero's own tile must belong to the secret room too, not just the room that the game
        // calls current.
        Assert.Same(Run.CurrentRoom, Run.ActivePlayer.ThisGrid.GridTile.Object.GetInParents<RoomController>());
        Assert.Equal(GameManager.RoomPhase.Active, Run.CurrentRoomPhase);
    }

    [Fact]
    public void The_floor_before_the_elevator_counts_as_won()
    {
        FindElevator();
        int floor = Progress.currentFloorInStage;
        TakeElevator();
        // The secret room lies beside the floors, so the number of the floor stays the same
        // although the floor counts as won.
        Assert.Equal(floor, Progress.currentFloorInStage);
        AchievementManager achievements = AchievementManager.Instance;
        Assert.Equal(1, achievements.GetTotalProgress(AchievementTriggerType.ClearRoom));
        Assert.Equal(1, achievements.GetTotalProgress(AchievementTriggerType.UseGoldenElevator));
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // Floors are numbered from 0, so winning the floor with number 0 makes a best of 1.
        Assert.Equal(floor + 1, save.BestFloors.Of(StageType.Prison));
        // Whoever gives up in the secret room is paid for that floor.
        Assert.Equal(floor + 1, RunOutcome.Capture(save, Stages, isVictory: false).Floors);
    }

    [Fact]
    public void From_the_secret_room_he_goes_on_to_the_next_floor_and_another_one_is_prepared()
    {
        FindElevator();
        int floor = Progress.currentFloorInStage;
        TakeElevator();
        GoOn();
        Assert.Equal((floor + 1, floor + 1), (Run.CurrentRoom.roomData.floor, Progress.currentFloorInStage));
        Assert.False(Progress.inSecretRoom);
        Assert.Equal(2, Progress.preparedSecretRoomEncounterId);
        // The room he has left is gone, and the one prepared for the next elevator is the single
        // extra room.
        Assert.Same(Stages.GetPreparedSpecialRoom(), Assert.Single(Stages.ExtraRooms));
    }

    [Fact]
    public void A_secret_room_that_goes_while_the_hero_is_on_his_way_leaves_him_where_he_was() =>
        StayOnFloor(Run.EnterPreparedSecretRoom);

    [Fact]
    public void A_hero_who_is_on_another_way_never_sets_out_for_the_secret_room() =>
        StayOnFloor(static () =>
        {
            // Plays the part of another way under way, which makes the entry turn back at once.
            // The flag is then cleared by hand, as no real way would do it.
            Run.onTransition = true;
            Run.EnterPreparedSecretRoom();
            Run.onTransition = false;
        });

    [Fact]
    public void A_secret_room_that_fails_when_it_is_entered_leads_home()
    {
        RoomController room = Stages.GetPreparedSpecialRoom().instantiatedRoom.Need<RoomController>();
        // Takes from the prepared room a part that entering it needs, so that the entry fails
        // midway.
        room.roomLight2D.Remove(room.roomLight2D.Need<RoomLook>());
        Run.EnterPreparedSecretRoom();
        _driver.StepUntil(() => Run is { onTransition: false, CurrentState: GameManager.GameState.Camp }, 30);
        Assert.Equal(RoomType.Lobby, Run.CurrentRoom.roomData.roomType);
        Assert.Contains("next room is missing", _driver.Log.Errors[0]);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void Every_kind_of_secret_room_can_be_entered()
    {
        // Enters the kinds directly, one from within the other, without waiting for an elevator to
        // offer them.
        foreach (RoomType type in Enum.GetValues<RoomType>().Where(Room.IsKindBesideFloors))
        {
            Run.SecretRooms.Enter(type);
            Arrive();
            Assert.Equal(type, Run.CurrentRoom.roomData.roomType);
        }
    }

    /// <summary>To players a room and its mirror image are the same.</summary>
    [Fact]
    public void Each_secret_room_of_a_kind_has_come_before_one_comes_again_in_a_later_run()
    {
        // Holds the prefabs met so far. Add answers false for one that has come before, which
        // fails the test.
        var met = new HashSet<Template?>();
        IEnumerable<RoomPrefabEntry> all = DataManager.Instance.RoomDB.allRooms.Where(room =>
            room.roomType == RoomType.Pot
        );
        // Makes as many visits as there are different prefabs. Entries that share a prefab count
        // once, so a mirrored entry asks for no further visit.
        foreach (Template _ in all.Select(static room => room.prefab).Distinct())
        {
            Progress.rooms.Clear(); // As at the beginning of a run.
            Run.SecretRooms.Enter(RoomType.Pot);
            Arrive();
            Assert.True(met.Add(Run.CurrentRoom.roomData.SourceEntry?.prefab));
        }
    }

    /// <summary>The gold comes when the room behind the elevator was already built.</summary>
    [Theory]
    [InlineData(1, 0, true)]
    [InlineData(2, 0, false)]
    [InlineData(2, 30, true)]
    public void In_the_first_runs_Zeriz_waits_behind_the_first_elevator_and_then_for_a_full_purse(
        int encounter,
        int gold,
        bool isThere
    )
    {
        SaveLoadDataManager.Instance.Local.normalRunCount = 2;
        // The next room prepared gets the number after the last visit, so this makes it the wanted
        // encounter.
        Progress.secretRoomVisitId = encounter - 1;
        // Drops the room that was prepared under the old number, so that going on prepares
        // another.
        Stages.SideRooms.TearDown(clearProgress: true);
        GoOn();
        ItemManager.Instance.AddGold(gold);
        // Goes on at least once, even if an elevator stands here, so the gold is in the purse
        // before the floor with the elevator is entered.
        do GoOn();
        while (Elevator is null);
        // The sign at the elevator and the room behind it must agree.
        Assert.Equal(isThere, Elevator.Object.Need<ZerizsSign>().sign.Object.IsOn);
        TakeElevator();
        Assert.Equal(isThere, Run.CurrentRoom.Object.GetInChildren<Npc_Zeriz>() is not null);
    }

    /// <summary>The player knows by its sign where the elevator leads.</summary>
    [Fact]
    public void Behind_the_elevator_a_run_that_goes_on_finds_the_same_room_however_full_the_purse_is_by_now()
    {
        SaveLoadDataManager.Instance.Local.normalRunCount = 2;
        // Makes the next encounter the second, where the purse decides and the first visit's
        // exception no longer holds.
        Progress.secretRoomVisitId = 1;
        Stages.SideRooms.TearDown(clearProgress: true);
        GoOn();
        FindElevator();
        Assert.False(Elevator.Object.Need<ZerizsSign>().sign.Object.IsOn);
        // As the test above shows, 30 would have been enough had it come before the elevator was
        // met.
        ItemManager.Instance.AddGold(30);
        // Builds the floor again from the save, as when a run is continued. What the sign said
        // must come from there and not from the purse.
        Run.StartSavedRoom();
        TakeElevator();
        Assert.Null(Run.CurrentRoom.Object.GetInChildren<Npc_Zeriz>());
    }

    /// <summary>Goes down to the first floor with a golden elevator.</summary>
    void FindElevator()
    {
        // Stays where it is if this floor already has an elevator.
        while (Elevator is null)
            GoOn();
    }

    /// <summary>Fells all foes, which opens the elevator, and puts the hero into it.</summary>
    void TakeElevator()
    {
        // Goes through a copy, as a kill may take the foe off the list while the loop runs.
        foreach (Enemy foe in Run.CurrentRoom.SpawnedEnemies.ToArray())
            foe.HealthSystem.ForceKill();
        _driver.StepUntil(() => Elevator is { IsOpen: true }, 10);
        _driver.Run(1);
        Run.RelocatePlayer(Run.ActivePlayer, new(0, Elevator.ThisGrid.vector3Pos, ""));
        // Arrive would be satisfied at once as long as no way has begun, so the start has to be
        // awaited first.
        _driver.StepUntil(() => Run.onTransition, 10);
        Arrive();
    }

    /// <summary>The elevator has hidden the hero. The secret room goes, and he is seen on his floor again.</summary>
    void StayOnFloor(Action enter)
    {
        // Kept for the end: a failed entry must leave the prepared room on record for a later try.
        var prepared = (Progress.preparedSecretRoomType, Progress.preparedSecretRoomEncounterId);
        Run.ActivePlayer.FadeOut(duration: 0.3f);
        // Outlasts the fade of 0.3 seconds, so the hero is hidden when he sets out and his full
        // tint below shows that he was brought back.
        _driver.Run(0.4f);
        enter();
        // Removes the room right after the entry was asked for, while the hero may be on his way.
        // The record of it is kept.
        Stages.SideRooms.TearDown(clearProgress: false);
        Arrive();
        _driver.Run(0.5f);
        Assert.Equal(0, Run.CurrentRoom.roomData.floor);
        Assert.Equal(1, Run.ActivePlayer.Renderer.tint.A);
        Assert.False(Progress.inSecretRoom);
        // No visit has been counted, so the next encounter keeps its number.
        Assert.Equal((RoomType.Empty, 0), (Progress.secretRoomType, Progress.secretRoomVisitId));
        Assert.Equal(prepared, (Progress.preparedSecretRoomType, Progress.preparedSecretRoomEncounterId));
    }

    void GoOn()
    {
        Run.MoveToNextFloor();
        Arrive();
    }

    /// <summary>
    /// Waits for the end of a way that has already begun, for at most 10 seconds.
    /// </summary>
    void Arrive() => _driver.StepUntil(() => !Run.onTransition, 10);
}
