using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// A classic run that was interrupted waits for the player in the entry of its mode. The server keeps nothing of it.
/// </summary>
public sealed class ClassicContinue(GameManager game)
{
    /// <summary>How the key begins under which this device notes, for each account, that a run waits.</summary>
    const string WaitingKey = "challenge_waits_";

    static GameSaveData? Kept
    {
        get
        {
            SaveLoadDataManager save = SaveLoadDataManager.Instance;
            if (Waits(save))
                return save.Continues.Waiting;
            return MayGoOn(save.ActiveRun) ? save.CurrentGameData : null;
        }
    }

    /// <summary>
    /// Asked at each start. True when a classic run waited, or was played, as the last game ended, and can't go on now.
    /// </summary>
    public static bool WasLost(SaveLoadDataManager save)
    {
        bool wasPlayed = save is { ActiveRun.runInProgress: true, CurrentGameMode: GameModeType.Classic };
        bool hasWaited = Game.Of<KeyValueStore>().GetInt(WaitingKey + save.LocalOwnerUid) != 0;
        return !Waits(save) && (wasPlayed || hasWaited);
    }

    /// <summary>Notes whether a run waits. The next start needs that to know whether it was lost.</summary>
    public static void Note(SaveLoadDataManager save) => KeepWaiting(save, Waits(save));

    /// <summary>What the entry to the challenge says of the run that waits there.</summary>
    public static bool TryDescribe([NotNullWhen(true)] out GameManager.ChallengeContinueInfo? info)
    {
        info = null;
        if (Kept?.activeRun is not { progress: var progress } run)
            return false;
        int level =
            progress.selectedEventModeLevel > 0
                ? progress.selectedEventModeLevel
                : EventModeData.GetUnlockedModeLevel(GameModeType.Classic);
        info = new()
        {
            chapterId = ChallengeChapterRuntime.GetEffectiveChapterId(progress.classicRun),
            challengeLevel = Math.Clamp(level, 1, ChallengeRules.Levels),
            currentFloor1Based = FloorOf(progress),
            remainingContinueCount = Continues.Left(run),
        };
        return true;
    }

    /// <summary>False when no run can go on now.</summary>
    public bool TryGoOn()
    {
        if (game.onTransition || game.CurrentState != GameManager.GameState.Camp || Kept is not { } kept)
            return false;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (kept == save.CurrentGameData)
            save.Continues.Take();
        // The hero comes back to the camp as it is now, and not as it was when the run began.
        SaveLoadDataManager.HubPreparationSnapshot camp = save.CreateHubPreparationSnapshot(includeBlessings: true);
        if (!save.Continues.TryBegin())
            return false;
        KeepWaiting(save, false);
        game.Home.LeftBehind = camp;
        game.Interrupted.GoOn();
        return true;
    }

    /// <summary>Drops the run that waits, so that a new one can begin.</summary>
    public static void GiveUp()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!Waits(save))
            return;
        save.Continues.Forget();
        KeepWaiting(save, false);
    }

    /// <summary>The floor of a run, counted through all its stages, from 1.</summary>
    static int FloorOf(ProgressSave progress)
    {
        if (progress.classicRun is not { } classic)
            return Math.Max(1, progress.currentFloorInStage + 1);
        int floor = Math.Max(
            classic.currentGlobalFloorIndex,
            classic.currentSegmentIndex * ChallengeRules.FloorsOfStage + progress.currentFloorInStage
        );
        return Math.Clamp(floor + 1, 1, ChallengeChapterRuntime.GetTotalFloors(classic));
    }

    static void KeepWaiting(SaveLoadDataManager save, bool waits)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt(WaitingKey + save.LocalOwnerUid, waits ? 1 : 0);
        store.Flush();
    }

    static bool Waits(SaveLoadDataManager save) => save.Continues.Waiting is { } kept && MayGoOn(kept.activeRun);

    static bool MayGoOn(ActiveRunData run) => run.progress.gameMode == GameModeType.Classic && Continues.MayGoOn(run);
}
