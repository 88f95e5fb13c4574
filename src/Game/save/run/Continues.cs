using Engine;

/// <summary>
/// Runs in which the game was closed: which of them may go on, how often, and the one that waits for the player's word.
/// Until he has answered it lies here, and the camp can be built in its place.
/// </summary>
public sealed class Continues(SaveLoadDataManager save)
{
    const int NormalContinueLimit = 1,
        ClassicContinueLimit = 3;

    bool _isBegun;

    /// <summary>The whole save as it was when the game was closed.</summary>
    public GameSaveData? Waiting { get; private set; }

    /// <summary>
    /// Only this one is asked about at the start. A classic run waits until the player opens its mode.
    /// </summary>
    public bool IsNormalWaiting => Waiting is { activeRun.progress.gameMode: GameModeType.Normal };

    /// <summary>What the file holds in place of the camp.</summary>
    public ActiveRunData? InFile => IsNormalWaiting || _isBegun ? Waiting?.activeRun : null;

    public static int LimitOf(GameModeType mode) =>
        mode switch
        {
            GameModeType.Normal => NormalContinueLimit,
            GameModeType.Classic => ClassicContinueLimit,
            _ => 0,
        };

    public static int Used(ActiveRunData run)
    {
        int used = Math.Max(run.continueUsedCount, run.continueUsed ? 1 : 0);
        return LimitOf(run.progress.gameMode) is > 0 and var limit ? Math.Min(used, limit) : used;
    }

    public static int Left(ActiveRunData run) => Math.Max(0, LimitOf(run.progress.gameMode) - Used(run));

    public static bool MayGoOn(ActiveRunData run) =>
        IsUnderWay(run) && Left(run) > 0 && (run.progress.gameMode != GameModeType.Normal || run.runId.Length > 0);

    /// <summary>Before something else takes its place in the save.</summary>
    public void Take()
    {
        ActiveRunData run = save.ActiveRun;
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

    /// <summary>What the server says of a run may come while that run waits.</summary>
    public ActiveRunData? Find(string runId) =>
        runId.Length > 0 && Waiting?.activeRun is { } run && run.runId == runId ? run : null;

    /// <summary>
    /// The run that waits goes on. That is on its way to the disk before anything of it is built, or a run that breaks
    /// the game there could be started for ever.
    /// </summary>
    /// <returns>False when none may.</returns>
    public bool TryBegin()
    {
        if (Waiting?.activeRun is not { } run || !MayGoOn(run))
            return false;
        run.continueUsedCount = Used(run) + 1;
        run.continueUsed = true;
        _isBegun = true;
        // What is played is still the camp.
        save.SetAutoCommitSuppressed(true);
        save.SaveGame();
        return true;
    }

    /// <summary>Once the camp is gone. What the account has won meanwhile stays.</summary>
    public void PutBack()
    {
        if (Waiting is not { } kept)
            return;
        GameSaveData now = save.CurrentGameData;
        Forget();
        save.RestoreGameDataSnapshot(
            new()
            {
                version = now.version,
                server = now.server,
                persistent = now.persistent,
                activeRun = kept.activeRun,
                local = now.local,
            },
            validate: true
        );
        save.Identity.OpenReport("Continue");
    }

    static bool IsUnderWay(ActiveRunData run) =>
        run
            is {
                runInProgress: true,
                progress: { currentStage: not StageType.Tutorial, currentStageData: { } stage } progress
            }
        && progress.currentFloorInStage >= 0
        && progress.currentFloorInStage < stage.roomSequence.Count;
}
