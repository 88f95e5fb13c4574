using Audio.BGM;
using Engine;
using OutGame.Analytics;

/// <summary>
/// The camp has two rooms: the karma shop, where the hero wakes up after a run, and the lobby behind its portal, from
/// which the next run begins.
/// </summary>
public sealed class CampHub(GameManager game)
{
    /// <summary>The numbers of the two rooms.</summary>
    public const int KarmaShop = 0,
        Lobby = 1;
    const float HoldSeconds = 0.8f,
        MusicSeconds = 0.6f;

    /// <summary>Builds both rooms, and puts the hero into one of them.</summary>
    /// <param name="isRestored">
    /// Whether the hero comes back to a camp that he left for another mode. It then keeps its blessing and its curses.
    /// </param>
    public void Build(int room, bool isRestored = false)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Progress.currentStage = StageType.Camp;
        save.Progress.currentFloorInStage = room;
        // He may have been chosen while an old run waited, which then went on with another one.
        game.SyncPlayerTypeFromSave();
        game.SetState(GameManager.GameState.Camp);
        ItemManager.Instance.BootFromSave(true);
        if (room == Lobby && !isRestored && save.Progress.campBlessSeed == 0)
            save.Progress.campBlessSeed = StageSeeds.Create();
        // Reni only stands where she is expected.
        if (room == Lobby)
            TutorialManager.Instance.Homecomings.Expect();
        StageManager.Instance.BuildCamp();
        if (room == KarmaShop)
        {
            Enter(room);
            game.Waking.Welcome();
        }
        else
            Arrive(save, isRestored);
    }

    void Arrive(SaveLoadDataManager save, bool isRestored)
    {
        CampBlessings.FitBoardToNextStage();
        Enter(Lobby);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        if (!isRestored)
            save.Camp.Board.KeepCurses();
        TellArrival(save);
        game.Arrival.CampStands();
        // Scenes in which a single room is tried out have no HUD.
        if (FixedCanvasManager.InstanceOrNone is not { } hud)
            return;
        hud.ShowFullHud();
        hud.RequestCampArrivalStagePanel();
    }

    /// <summary>
    /// Puts a new hero into one of the rooms and starts it. The old hero went together with his stage.
    /// </summary>
    void Enter(int index)
    {
        RoomController room = StageManager.Instance.GetCampRoomAtIndex(index)?.instantiatedRoom?.Get<RoomController>()
            ?? throw new InvalidOperationException($"The camp has no room {index}.");
        // Karma that wasn't spent in the karma shop is lost.
        if (room.Type == RoomType.Lobby)
            KarmaManager.Instance.Gauge.Empty();
        game.Rooms.LeaveFor(room);
        game.SpawnPlayerAt(RoomChange.StartOf(room, game.currentPlayerType), requestedSkinIndex: -1);
        game.Rooms.ComeInto(room);
        game.BroadcastRoomStart(room.roomData);
    }

    /// <summary>
    /// Takes the hero through the portal of the karma shop into a new camp, whose temple offers a blessing again.
    /// </summary>
    public void ProceedToLobby()
    {
        if (game.onTransition)
            return;
        Passage.Lead(game, BuildLobby, HoldSeconds, Arrive);
        game.BroadcastRoomExit(game.CurrentRoom?.roomData);
        Bgm.FadeOut(MusicSeconds);
        game.Waking.Leave();
        game.Arrival.SuppressesNotice = !SaveLoadDataManager.Instance.IsHeroPickUpTutorialDone;
    }

    void BuildLobby()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        game.Rooms.LeaveStage();
        save.Progress.campBlessSeed = 0;
        save.Progress.campTempleBlessingConsumedThisCycle = false;
        Build(Lobby);
        // Done last, so that the counts include what the player got in the karma shop.
        save.SyncRuntimeRunCurrencyFromActiveRun();
        ItemManager.Instance.BootFromSave(true);
        save.CommitHubPreparationIntoSave(includeBlessings: false);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    void Arrive()
    {
        game.BeginAgainWithoutHero();
        // Told once more, since the room began behind the cover, where the player couldn't see what that brings.
        if (game.CurrentRoom is { IsAlive: true } room)
            game.BroadcastRoomStart(room.roomData);
        ResonanceStones.LayAfterArrival();
    }

    static void TellArrival(SaveLoadDataManager save)
    {
        AnalyticsEventManager analytics = AnalyticsEventManager.Instance;
        TutorialManager lessons = TutorialManager.Instance;
        // Recorded first. Otherwise the first arrival would be reported without a time.
        analytics.RecordCampTime();
        analytics.LogCampEnter(
            save.Server.tutorialDone,
            analytics.GetTimeTitleToCampSeconds(),
            analytics.GetFirebaseInitMilliseconds(),
            analytics.GetCloudsaveSyncMilliseconds(),
            $"{lessons.LastCompletedStep}",
            lessons.CompletedStepCount
        );
        RetentionTelemetry.OnCampArrived();
    }
}
