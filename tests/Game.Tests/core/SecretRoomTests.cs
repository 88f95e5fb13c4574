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
            (Run.CurrentRoom?.roomData.roomType, Progress.inSecretRoom, Progress.currentFloorInStage)
        );
        Assert.Same(Run.CurrentRoom, Run.ActivePlayer?.ThisGrid?.GridTile?.Object.GetInParents<RoomController>());
        Assert.Equal(GameManager.RoomPhase.Active, Run.CurrentRoomPhase);
        // The floor before the elevator counts as won.
        Assert.Equal(floor + 1, SaveLoadDataManager.Instance.BestFloors.Of(StageType.Prison));

        GoOn();
        Assert.Equal(
            (floor + 1, floor + 1, false, 2),
            (
                Run.CurrentRoom?.roomData.floor,
                Progress.currentFloorInStage,
                Progress.inSecretRoom,
                Progress.preparedSecretRoomEncounterId
            )
        );
        Assert.Same(Stages.GetPreparedSpecialRoom(), Assert.Single(Stages.ExtraRooms));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_room_that_has_gone_keeps_nobody(bool isUnderWay)
    {
        var before = (Progress.preparedSecretRoomType, Progress.preparedSecretRoomEncounterId);
        Run.ActivePlayer.FadeOut(0.3f, false, -1); // As the elevator does it.
        _driver.Run(0.4f);
        if (isUnderWay)
            Run.EnterPreparedSecretRoom();
        else
        {
            // The hero is on another way just then, so the one to the secret room never begins.
            Run.onTransition = true;
            Run.EnterPreparedSecretRoom();
            Run.onTransition = false;
        }
        Stages.SideRooms.TearDown(clearProgress: false);
        Arrive();
        _driver.Run(0.5f);
        Assert.Equal(
            (0, false, RoomType.Empty, 0, before),
            (
                Run.CurrentRoom?.roomData.floor,
                Progress.inSecretRoom,
                Progress.secretRoomType,
                Progress.secretRoomVisitId,
                (Progress.preparedSecretRoomType, Progress.preparedSecretRoomEncounterId)
            )
        );
        Assert.Equal(1, Run.ActivePlayer.Renderer.tint.A);
    }

    [Fact]
    public void Every_kind_of_secret_room_can_be_entered()
    {
        foreach (RoomType type in Enum.GetValues<RoomType>().Where(Room.IsKindBesideFloors))
        {
            Run.SecretRooms.Enter(type);
            Arrive();
            Assert.Equal(type, Run.CurrentRoom?.roomData.roomType);
        }
    }

    static Portal? Elevator => Run.CurrentRoom?.portals.Find(way => way.Type == PortalType.ToSpecificFloor);

    void GoOn()
    {
        Run.MoveToNextFloor();
        Arrive();
    }

    void Arrive() => _driver.StepUntil(() => !Run.onTransition, 10);
}
