using Audio.BGM;
using Engine;

/// <summary>Brings the hero home, and prepares the next run. So far home is the lobby.</summary>
public sealed class CampReturn(GameManager game)
{
    const int Lobby = 1;
    const float OpenSeconds = 0.9f, MusicSeconds = 0.5f;

    /// <summary>The cover of the result stays until the camp stands.</summary>
    public void ReturnFromResult(TransitionCanvasManager covers, bool isVictory)
    {
        Bgm.FadeOut(MusicSeconds);
        covers.HideResultUnderCircle(() =>
        {
            try { Enter(wakesUp: !isVictory); }
            finally { covers.Uncover(TransitionType.Circle, flip: true, duration: OpenSeconds); }
        });
    }

    /// <summary>Without a result: the run can't go on.</summary>
    public void Return()
    {
        const float HoldSeconds = 0.5f;
        game.onTransition = true;
        if (TransitionCanvasManager.Instance is { } covers) covers.TransitionOnly(() => Enter(), HoldSeconds);
        else Enter();
    }

    /// <summary>Where nobody can see it. What the last run has left is gone, and the board of the next one has its curses.</summary>
    /// <param name="wakesUp">He has fallen before.</param>
    public void Enter(bool wakesUp = false)
    {
        if (SaveLoadDataManager.Instance is not { } save || StageManager.Instance is not { } stages) return;
        game.DespawnAllPlayers();
        save.ResetRunProgress(saveNow: false, startFloor: Lobby, keepKarma: true, karmaShopHubZeroRunCurrency: true);
        ProgressSave progress = save.Progress;
        (progress.gameMode, progress.currentStage) = (GameModeType.Normal, StageType.Camp);
        (progress.campTempleBlessingConsumedThisCycle, progress.campBlessSeed, progress.campRunStartBlessSeed) = (false, 0, 0);
        RollCurses(save, stages);
        save.CommitHubPreparationIntoSave(includeBlessings: false);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        game.SetCampThemes(StageType.None, StageType.Camp);
        EnterLobby();
        if (game.ActivePlayer is { HealthSystem: { } health } hero)
        {
            health.SetCurrentHealth((int)MathF.Ceiling(hero.MaxHp), health.CurrentShield);
            if (wakesUp) hero.PlayReviveSequence(1);
        }
        game.onGameStop = game.onTransition = false;
    }

    /// <summary>The camp as it stands in the save.</summary>
    internal void EnterLobby()
    {
        if (SaveLoadDataManager.Instance is not { } save || StageManager.Instance is not { } stages) return;
        game.SetState(GameManager.GameState.Camp);
        ItemManager.Instance?.BootFromSave(true);
        stages.BuildCamp();
        save.Progress.currentFloorInStage = Lobby;
        if (stages.GetCampRoomAtIndex(Lobby)?.instantiatedRoom?.Get<RoomController>() is not { roomData: { } data } room) return;
        game.LeaveFor(room);
        if (game.ActivePlayer is { } hero) game.RelocatePlayer(hero, GameManager.StartOf(room, game.currentPlayerType));
        else game.SpawnPlayerAt(GameManager.StartOf(room, game.currentPlayerType), -1);
        game.ComeInto(room);
        FixedCanvasManager.InstanceOrNone?.ShowFullHud();
        game.BroadcastRoomStart(data);
        game.Arrival.CampStands();
    }

    /// <summary>For the stage that comes next: some have a larger board.</summary>
    static void RollCurses(SaveLoadDataManager save, StageManager stages)
    {
        save.ActiveRun.inventory.karmaShopSessionCursesRemovedCount = 0;
        if (BingoManager.Instance is not { } board) return;
        board.SetBoardSize(stages.NormalUpcomingRunUses4x4Bingo() ? BingoSize.Size4x4 : BingoSize.Size3x3);
        board.Curses.InitializeCursedSlots(board.Curses.GetDefaultStartingCurseCount(), notifyBoardUpdated: true);
    }
}
