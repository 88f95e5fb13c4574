using Audio.BGM;
using Engine;
using OutGame.Analytics;

/// <summary>
/// The camp: a room where the hero wakes up after a run, and the lobby behind its portal, from which he goes out again.
/// </summary>
public sealed class CampHub(GameManager game)
{
    public const int KarmaShop = 0,
        Lobby = 1;
    const float HoldSeconds = 0.8f,
        MusicSeconds = 0.6f;

    /// <summary>Builds both rooms, and welcomes the hero in the one that the save names.</summary>
    /// <param name="isRestored">The hero left this camp for another mode, so nothing of it is drawn anew.</param>
    public void BuildFresh(bool isRestored = false)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Progress.currentStage = StageType.Camp;
        if (save.Progress.campBlessSeed == 0 && !isRestored)
            save.Progress.campBlessSeed = StageSeeds.Create();
        StageManager.Instance.BuildCamp();
        CampBlessings.FitBoardToNextStage();
        Enter(save.CurrentFloorInStage > 0 ? Lobby : KarmaShop);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        if (!isRestored)
            save.Camp.Board.KeepCurses();
        TellArrival(save);
        game.Arrival.CampStands();
        Bgm.Raise(BgmEvent.EnterCamp);
        // A room that is only tried out has none.
        if (FixedCanvasManager.InstanceOrNone is not { } hud)
            return;
        hud.ShowFullHud();
        hud.RequestCampArrivalStagePanel();
    }

    /// <summary>Puts a new hero into one of the rooms and starts it. The last one went with his stage.</summary>
    public void Enter(int index)
    {
        RoomController room = StageManager.Instance.GetCampRoomAtIndex(index)?.instantiatedRoom?.Get<RoomController>()
            ?? throw new InvalidOperationException($"The camp has no room {index}.");
        if (room.Type == RoomType.Lobby)
            ForgetKarma();
        game.Rooms.LeaveFor(room);
        game.SpawnPlayerAt(RoomChange.StartOf(room, game.currentPlayerType), requestedSkinIndex: -1);
        game.Rooms.ComeInto(room);
        game.BroadcastRoomStart(room.roomData);
    }

    /// <summary>
    /// Leads through the portal of the karma shop. The camp behind it is a new one, and its temple gives again.
    /// </summary>
    public void ProceedToLobby()
    {
        if (game.onTransition)
            return;
        game.onTransition = true;
        game.BroadcastRoomExit(game.CurrentRoom?.roomData);
        Bgm.FadeOut(MusicSeconds);
        game.Waking.Leave();
        game.Arrival.SuppressesNotice = !SaveLoadDataManager.Instance.IsHeroPickUpTutorialDone;
        TutorialManager.Instance.State.ExpectTours();
        TransitionCanvasManager.Behind(BuildLobby, HoldSeconds, Arrive);
    }

    void BuildLobby()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        game.Rooms.LeaveStage();
        save.Progress.currentFloorInStage = Lobby;
        save.Progress.campBlessSeed = 0;
        save.Progress.campTempleBlessingConsumedThisCycle = false;
        BuildFresh();
        // The counts are told last here, since they hold what the karma shop has given.
        save.SyncRuntimeRunCurrencyFromActiveRun();
        ItemManager.Instance.BootFromSave(true);
        save.CommitHubPreparationIntoSave(includeBlessings: false);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    void Arrive()
    {
        game.onTransition = false;
        game.BeginAgainWithoutHero();
        if (game.CurrentRoom is { IsAlive: true } room)
            game.BroadcastRoomStart(room.roomData);
        ResonanceStones.LayAfterArrival();
    }

    static void TellArrival(SaveLoadDataManager save)
    {
        AnalyticsEventManager analytics = AnalyticsEventManager.Instance;
        TutorialManager lessons = TutorialManager.Instance;
        // Recorded first, or the first arrival would have no time yet.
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

    /// <summary>Karma that wasn't spent in the karma shop is lost.</summary>
    static void ForgetKarma()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Runtime.karmaGaugePoints = 0;
        save.Runtime.karmaLevelPoints = 0;
        save.ActiveRun.runtimeKarmaPoints = 0;
        KarmaManager.Instance.NotifyKarmaChanged();
    }
}
