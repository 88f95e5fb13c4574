using System.Collections;
using Engine;

/// <summary>
/// Takes the blessings on the camp's board into the next run. Some stages use a board of another size: there the player
/// has to lay them again, one after the other, before the first room begins.
/// </summary>
public sealed class CampBlessings(GameManager game)
{
    const float LongestWaitSeconds = 5;

    /// <summary>The blessing that the player has to lay next on the board of this run; null when none waits.</summary>
    static BlessSaveData? Next
    {
        get
        {
            SaveLoadDataManager save = SaveLoadDataManager.Instance;
            bool isForThisRun =
                save is { CurrentGameMode: GameModeType.Normal, ActiveRun.runInProgress: true }
                && save.Progress.pendingNormalRunCampBlessingBoardSize == save.Runtime.bingoSize;
            return isForThisRun && save.Progress.pendingNormalRunCampBlessing is { itemId: >= 1 } next ? next : null;
        }
    }

    // In the camp.

    /// <summary>
    /// Begins a new stay in the camp: its temple offers a blessing again, and the old curses are gone.
    /// </summary>
    public static void BeginCycle(SaveLoadDataManager save)
    {
        ProgressSave progress = save.Progress;
        progress.gameMode = GameModeType.Normal;
        progress.currentStage = StageType.Camp;
        progress.campTempleBlessingConsumedThisCycle = false;
        progress.givenCampPriorityBlessItemId = 0;
        progress.campBlessSeed = 0;
        progress.campRunStartBlessSeed = 0;
        progress.campRunStartBingoSize = BoardSize.Small;
        progress.campRunStartCursedSlots3x3 = new bool[BoardSize.SmallSlots];
        progress.campRunStartCursedSlots4x4 = new bool[BoardSize.LargeSlots];
        save.ActiveRun.inventory.karmaShopSessionCursesRemovedCount = 0;
        ReadyWithinGame.TakeHome(save);
    }

    /// <summary>Draws the curses of the next stage, on a board of its size.</summary>
    public static void RollCurses()
    {
        BingoManager board = BingoManager.Instance;
        board.SetBoardSize(SizeFor(StageManager.Instance.NormalUpcomingRunUses4x4Bingo()));
        board.Curses.InitializeCursedSlots(board.Curses.GetDefaultStartingCurseCount(), notifyBoardUpdated: true);
    }

    /// <summary>Gives the camp the board of the newest stage. Blessings on a board of another size are gone.</summary>
    public static void FitBoardToNextStage()
    {
        StageManager stages = StageManager.Instance;
        if (
            SaveLoadDataManager.Instance.CurrentGameMode != GameModeType.Normal
            || TutorialManager.Instance.IsTutorialActive
            || !stages.TryGetNormalStageSettingForGlobalIndex(
                stages.GetMaxSelectableNormalStageIndex(),
                out StageSetting? newest
            )
        )
            return;
        BingoManager board = BingoManager.Instance;
        board.SetBoardSize(SizeFor(newest.use4x4Bingo));
        board.SetLockedSlots([], notifyBoardUpdated: false);
        board.Curses.EnsureCursedSlotsInitializedIfEmpty(BoardCurses.UsualNumber, notifyBoardUpdated: false);
    }

    // On the way into a run.

    /// <summary>
    /// Gives the hero the blessings of the save, since he may still carry those of another game mode.
    /// </summary>
    public void Gather(SaveLoadDataManager save)
    {
        if (save.ShouldPersistHubPreparation())
            save.CommitHubPreparationIntoSave(includeBlessings: false);
        if (!save.Progress.campReturnedFromDungeonThisRun)
            return;
        save.Progress.campReturnedFromDungeonThisRun = false;
        save.Blessings.Load();
        if (game.ActivePlayer is not { } hero)
            return;
        BlessManager.Instance.LoadFromRuntime(hero);
        BingoManager.Instance.LoadFromRuntime(hero);
    }

    /// <summary>
    /// Takes all blessings off the board if the stage uses one of another size. They wait to be laid again.
    /// </summary>
    public void FitBoardToRun(SaveLoadDataManager save, BingoManager board)
    {
        if (
            save is not { CurrentGameMode: GameModeType.Normal, ActiveRun.runInProgress: true }
            || StageManager.Instance.Settings.OfRun is not { } stage
        )
            return;
        ProgressSave progress = save.Progress;
        EmptyRun.ForgetCampBlessing(progress);
        BingoSize size = SizeFor(stage.use4x4Bingo);
        if (board.currentBingoSize == size)
            return;
        List<BlessSaveData> laid = Capture(save, board);
        if (laid.Count > 0)
        {
            progress.pendingNormalRunCampBlessing = laid[0];
            progress.pendingNormalRunCampBlessingBoardSize = (int)size;
            progress.pendingNormalRunCampBlessingQueue = laid[1..];
        }
        board.SetBoardSize(size);
        board.SetLockedSlots([], notifyBoardUpdated: false);
        // A damaged save may hold less than none.
        int lifted = Math.Max(0, save.ActiveRun.inventory.karmaShopSessionCursesRemovedCount);
        board.Curses.InitializeCursedSlots(
            Math.Max(0, board.Curses.GetDefaultStartingCurseCount() - lifted),
            notifyBoardUpdated: false
        );
        save.Player1.ownedBlessings = [];
        progress.campHubBingoPlacement = null;
        SavedBoards.Keep(save.Runtime, save.Player1);
    }

    /// <summary>Lets the player lay all blessings that wait, and ends when they lie on the board.</summary>
    public IEnumerator Co_LayWaiting()
    {
        RoomController? room = game.CurrentRoom;
        game.StopPlay(this);
        try
        {
            while (Next is { } next)
            {
                yield return Wait.While(() => game.ActivePlayer is null, LongestWaitSeconds);
                if (game.ActivePlayer is not { } hero)
                {
                    Log.Error("[camp] there is no hero who could lay the blessings");
                    yield break;
                }
                yield return Co_Lay(hero, next);
                // If the player has left the stage, its board is gone as well.
                if (game.CurrentRoom != room)
                    yield break;
            }
        }
        finally
        {
            game.ResumePlay(this);
        }
    }

    /// <summary>A blessing that the player doesn't lay goes on waiting.</summary>
    static IEnumerator Co_Lay(Player hero, BlessSaveData next)
    {
        if (BlessSaveDataUtility.ToInstance(next) is not { } blessing)
        {
            // The game no longer has this blessing. The next ones can still be laid.
            Log.Error($"[camp] the waiting blessing {next.itemId} doesn't exist");
            GoOnToNext();
            yield break;
        }
        blessing.FromCampBoardSizeTransfer = true;
        bool hasEnded = false;
        PopupCanvasManager.Instance.blessBingoPopupController.Give(hero, blessing, laid: GoOnToNext, ended: _ =>
            hasEnded = true
        );
        while (!hasEnded)
            yield return null;
    }

    static void GoOnToNext()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        ProgressSave progress = save.Progress;
        progress.pendingNormalRunCampBlessing = progress.pendingNormalRunCampBlessingQueue.FirstOrDefault();
        if (progress.pendingNormalRunCampBlessing is null)
            progress.pendingNormalRunCampBlessingBoardSize = 0;
        else
            progress.pendingNormalRunCampBlessingQueue.RemoveAt(0);
        save.SaveCheckpoint(SaveMode.RuntimeAlways, immediate: true);
    }

    /// <summary>The blessings on the board, in the order of their slots.</summary>
    List<BlessSaveData> Capture(SaveLoadDataManager save, BingoManager board)
    {
        var laid = new List<BlessSaveData>();
        string?[] slots = board.currentBingoSize == BingoSize.Size4x4 ? save.Runtime.bingo : save.Runtime.bingo3x3;
        foreach (string? id in slots.Distinct())
        {
            if (string.IsNullOrEmpty(id))
                continue;
            if (CopyOf(id, save) is not { } blessing)
            {
                Log.Error($"[camp] the blessing {id} on the board was not found");
                continue;
            }
            blessing.sourceOfferKey = "";
            laid.Add(blessing);
        }
        return laid;
    }

    /// <summary>Looks for a blessing in the save, and then among those that the hero carries.</summary>
    BlessSaveData? CopyOf(string id, SaveLoadDataManager save)
    {
        if ((save.Runtime.blessings.Find(IsMeant) ?? save.Player1.ownedBlessings.Find(IsMeant)) is { } saved)
            return BlessSaveDataUtility.Clone(saved);
        return game.ActivePlayer?.currentPlayerBlesses.MyArtifacts.GetValueOrDefault(id) is { } carried
            ? BlessSaveDataUtility.FromInstance(carried)
            : null;

        bool IsMeant(BlessSaveData blessing) => blessing.instanceId == id;
    }

    static BingoSize SizeFor(bool isLarge) => isLarge ? BingoSize.Size4x4 : BingoSize.Size3x3;
}
