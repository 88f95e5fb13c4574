using Engine;
using OutGame.Auth;

/// <summary>
/// Runs in which the game was closed: which of them may go on, and how often. The last one waits here until the player
/// has answered whether he goes on with it, and the camp is built in its place.
/// </summary>
public sealed class Continues(SaveLoadDataManager save)
{
    const int NormalContinueLimit = 1;

    /// <summary>Whether the player has chosen to go on with the waiting run, and it is being built.</summary>
    bool _isBegun;

    /// <summary>The whole save as it was when the game was closed.</summary>
    public GameSaveData? Waiting { get; private set; }

    /// <summary>
    /// Whether a normal run waits. The player is asked about it at the start, but about a classic run only when he
    /// opens that mode.
    /// </summary>
    public bool IsNormalWaiting => Waiting is { activeRun.progress.gameMode: GameModeType.Normal };

    /// <summary>Whether the last floor of that run is won, so that only its result is missing.</summary>
    public bool IsWon => Waiting is { activeRun: var run } && HasWon(run);

    /// <summary>
    /// The run that isn't over: it is played, or the player can still go on with it. What it is owed is settled only
    /// afterwards. Null when there is none.
    /// </summary>
    public ActiveRunData? Open
    {
        get
        {
            // Before the camp is built, the save still holds the run in which the last game ended.
            ActiveRunData run = Waiting?.activeRun ?? save.ActiveRun;
            // The last time that a run goes on, it can't do so again, but isn't over.
            bool isPlayed = Waiting is null
                ? GameManager.Instance.CurrentState == GameManager.GameState.InRun
                : _isBegun;
            return MayGoOn(run) || run.runInProgress && isPlayed ? run : null;
        }
    }

    /// <summary>
    /// The waiting run, while the file must hold it in place of the camp that is played. As long as there is one,
    /// nothing else is saved.
    /// </summary>
    public ActiveRunData? InFile => Waiting is { activeRun: var run } && (IsNormalWaiting || _isBegun) ? run : null;

    public static int LimitOf(GameModeType mode) =>
        mode == GameModeType.Normal ? NormalContinueLimit : SpecialMode.Of(mode)?.MostContinues ?? 0;

    public static int Used(ActiveRunData run)
    {
        int used = Math.Max(run.continueUsedCount, run.continueUsed ? 1 : 0);
        return LimitOf(run.progress.gameMode) is > 0 and var limit ? Math.Min(used, limit) : used;
    }

    /// <summary>A run that is won always goes on to its result.</summary>
    public static int Left(ActiveRunData run) =>
        Math.Max(HasWon(run) ? 1 : 0, LimitOf(run.progress.gameMode) - Used(run));

    public static bool MayGoOn(ActiveRunData run) =>
        IsUnderWay(run) && Left(run) > 0 && (run.progress.gameMode != GameModeType.Normal || run.runId.Length > 0);

    /// <summary>
    /// Keeps the run of the save here, before something else takes its place there. If there is none, a challenge goes
    /// on waiting that the last game has handed on.
    /// </summary>
    public void Take()
    {
        ActiveRunData run = save.ActiveRun;
        AccountPassage passage = Game.Own<AccountPassage>();
        if (passage.Challenge is { } challenge && challenge.local.lastKnownFirebaseUid == save.LocalOwnerUid)
            Waiting = challenge;
        passage.Challenge = null;
        if (MayGoOn(run))
            Waiting = save.CreateGameDataSnapshot();
        else if (run is { runId: "", progress.gameMode: GameModeType.Normal } && IsUnderWay(run))
            Log.Warning(
                "[Continue] Normal run state found without runId. Continue prompt will be suppressed and the run "
                    + "will be reset."
            );
    }

    public void Forget()
    {
        Waiting = null;
        _isBegun = false;
    }

    /// <summary>Finds a waiting run by its name, since the server may still have news of it.</summary>
    public ActiveRunData? Find(string runId) =>
        runId.Length > 0 && Waiting?.activeRun is { } run && run.runId == runId ? run : null;

    /// <summary>
    /// Counts that the waiting run goes on. The disk gets the count before anything of the run is built, or a run that
    /// breaks the game could be started for ever.
    /// </summary>
    /// <returns>False when no run may go on.</returns>
    public bool TryBegin()
    {
        if (Waiting?.activeRun is not { } run || !MayGoOn(run))
            return false;
        run.continueUsedCount = Used(run) + 1;
        run.continueUsed = true;
        _isBegun = true;
        // From now on, the file holds this run in place of the camp.
        if (run.progress.gameMode != GameModeType.Normal)
            ReadyWithinGame.TakeAlong(save.ActiveRun, run);
        save.SaveGame();
        return true;
    }

    /// <summary>Gives the run back once the camp is gone. What the account has won meanwhile stays.</summary>
    public void PutBack()
    {
        if (Waiting is not { } kept)
            return;
        Forget();
        save.Live.KeepAccountItems(kept.activeRun.inventory);
        save.RestoreGameDataSnapshot(save.Text.With(save.CurrentGameData, kept.activeRun), validate: true);
        save.Identity.OpenReport("Continue");
    }

    /// <summary>It isn't yet when the boss has fallen: others may have come out of him, and fight on.</summary>
    static bool HasWon(ActiveRunData run) =>
        run.progress is { gameMode: GameModeType.Normal, inSecretRoom: false, currentStageData: { } stage } progress
        && progress.currentFloorInStage == stage.roomSequence.Count - 1
        && progress.rooms.Find(room => room.floorIndex == RoomSaveKeys.OfFloor(progress.currentFloorInStage, progress))
            is { isCleared: true };

    static bool IsUnderWay(ActiveRunData run) =>
        run
            is {
                runInProgress: true,
                progress: { currentStage: not StageType.Tutorial, currentStageData: { } stage } progress
            }
        && progress.currentFloorInStage < stage.roomSequence.Count;
}
