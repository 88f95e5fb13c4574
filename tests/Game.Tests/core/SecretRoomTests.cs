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
    static Portal? Elevator => Run.CurrentRoom?.portals.Find(way => way.Type == PortalType.ToSpecificFloor);

    [Fact]
    public void A_golden_elevator_leads_to_a_secret_room_and_that_to_the_next_floor()
    {
        while (Elevator is null)
            GoOn();
        int floor = Progress.currentFloorInStage;
        RoomType first = Progress.preparedSecretRoomType;
        int encounter = Progress.preparedSecretRoomEncounterId;
        Assert.Equal((true, 1), (SideRooms.Candidates.Contains(first), encounter));
        foreach (Enemy foe in Run.CurrentRoom.SpawnedEnemies.ToArray())
            foe.HealthSystem.ForceKill();
        _driver.StepUntil(() => Elevator is { IsOpen: true }, 10);
        _driver.Run(1);
        Run.RelocatePlayer(Run.ActivePlayer, new(0, Elevator.ThisGrid.vector3Pos, ""));
        _driver.StepUntil(() => Run.onTransition, 10);
        Arrive();
        AchievementManager achievements = AchievementManager.Instance;
        Assert.Equal(
            (1, 1),
            (
                achievements.GetTotalProgress(AchievementTriggerType.ClearRoom),
                achievements.GetTotalProgress(AchievementTriggerType.UseGoldenElevator)
            )
        );
        Assert.Equal(
            (first, true, floor),
            (Run.CurrentRoom.roomData.roomType, Progress.inSecretRoom, Progress.currentFloorInStage)
        );
        Assert.Same(Run.CurrentRoom, Run.ActivePlayer.ThisGrid.GridTile.Object.GetInParents<RoomController>());
        Assert.Equal(GameManager.RoomPhase.Active, Run.CurrentRoomPhase);
        // The floor before the elevator counts as won, and whoever gives up behind it is paid for it.
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        Assert.Equal(
            (floor + 1, floor + 1),
            (save.BestFloors.Of(StageType.Prison), RunOutcome.Capture(save, Stages, isVictory: false).Floors)
        );

        GoOn();
        Assert.Equal(
            (floor + 1, floor + 1, false, 2),
            (
                Run.CurrentRoom.roomData.floor,
                Progress.currentFloorInStage,
                Progress.inSecretRoom,
                Progress.preparedSecretRoomEncounterId
            )
        );
        Assert.Same(Stages.GetPreparedSpecialRoom(), Assert.Single(Stages.ExtraRooms));
    }

    [Fact]
    public void A_secret_room_that_goes_while_the_hero_is_on_his_way_leaves_him_where_he_was() =>
        StayOnFloor(Run.EnterPreparedSecretRoom);

    [Fact]
    public void A_hero_who_is_on_another_way_never_sets_out_for_the_secret_room() =>
        StayOnFloor(static () =>
        {
            Run.onTransition = true;
            Run.EnterPreparedSecretRoom();
            Run.onTransition = false;
        });

    /// <summary>The elevator has hidden the hero. The secret room goes, and he is seen on his floor again.</summary>
    void StayOnFloor(Action enter)
    {
        var before = (Progress.preparedSecretRoomType, Progress.preparedSecretRoomEncounterId);
        Run.ActivePlayer.FadeOut(duration: 0.3f);
        _driver.Run(0.4f);
        enter();
        Stages.SideRooms.TearDown(clearProgress: false);
        Arrive();
        _driver.Run(0.5f);
        Assert.Equal(
            (0, false, RoomType.Empty, 0, before),
            (
                Run.CurrentRoom.roomData.floor,
                Progress.inSecretRoom,
                Progress.secretRoomType,
                Progress.secretRoomVisitId,
                (Progress.preparedSecretRoomType, Progress.preparedSecretRoomEncounterId)
            )
        );
        Assert.Equal(1, Run.ActivePlayer.Renderer.tint.A);
    }

    [Fact]
    public void A_secret_room_that_fails_when_it_is_entered_leads_home()
    {
        RoomController room = Stages.GetPreparedSpecialRoom().instantiatedRoom.Need<RoomController>();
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
        foreach (RoomType type in Enum.GetValues<RoomType>().Where(Room.IsKindBesideFloors))
        {
            Run.SecretRooms.Enter(type);
            Arrive();
            Assert.Equal(type, Run.CurrentRoom.roomData.roomType);
        }
    }

    void GoOn()
    {
        Run.MoveToNextFloor();
        Arrive();
    }

    void Arrive() => _driver.StepUntil(() => !Run.onTransition, 10);
}
