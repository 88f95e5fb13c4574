using System.Diagnostics.CodeAnalysis;
using Engine;
using OutGame.Backend;

/// <summary>
/// A classic run that was interrupted waits for the player in the entry of its mode. The server keeps nothing of it.
/// </summary>
public static class ClassicContinue
{
    /// <summary>How the key begins under which this device notes, for each account, that a run waits.</summary>
    const string NoteKey = "challenge_waits_";

    /// <summary>
    /// Asked at each start. True when a classic run waited, or was played, as the last game ended, and can't go on now.
    /// </summary>
    public static bool WasLost(SaveLoadDataManager save)
    {
        bool wasPlayed = save is { ActiveRun.runInProgress: true, CurrentGameMode: GameModeType.Classic };
        bool hasWaited = Game.Of<KeyValueStore>().GetInt(NoteKey + save.LocalOwnerUid) != 0;
        return !IsWaiting(save) && (wasPlayed || hasWaited);
    }

    /// <summary>Notes whether a run waits. The next start needs that to know whether it was lost.</summary>
    public static void Note(SaveLoadDataManager save) => Note(save, IsWaiting(save));

    /// <summary>What the entry to the challenge says of the run that waits there.</summary>
    public static bool TryDescribe([NotNullWhen(true)] out GameManager.ChallengeContinueInfo? info)
    {
        info = null;
        if (FindRun(SaveLoadDataManager.Instance) is not { progress: var progress } run)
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

    /// <summary>False when there is no such run, or the hero can't leave the camp now.</summary>
    public static bool TryGoOn(GameManager game)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (game.onTransition || game.CurrentState != GameManager.GameState.Camp || FindRun(save) is not { } run)
            return false;
        if (run == save.ActiveRun)
            save.Continues.Take();
        // The hero comes back to the camp as it is now, and not as it was when the run began.
        game.Home.LeftBehind = save.CreateHubPreparationSnapshot(includeBlessings: true);
        // This is never refused, since FindRun finds only a run that may go on.
        save.Continues.TryBegin();
        Note(save, isWaiting: false);
        game.Interrupted.GoOn();
        return true;
    }

    /// <summary>Drops the run that waits, so that a new one can begin.</summary>
    public static void GiveUp()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!IsWaiting(save))
            return;
        save.Continues.Forget();
        Note(save, isWaiting: false);
        // Its bosses weren't paid yet, since it could have beaten more of them.
        RewardSettlement.RecoverLater(RewardSettlement.Domain.Owed);
    }

    /// <summary>
    /// The run that can go on; null for none. Each start takes it out of the save and lets it wait. If code outside of
    /// this game leaves another one open in the camp's save, that one can go on too.
    /// </summary>
    static ActiveRunData? FindRun(SaveLoadDataManager save) =>
        FindWaiting(save) ?? (MayGoOn(save.ActiveRun) ? save.ActiveRun : null);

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

    static void Note(SaveLoadDataManager save, bool isWaiting)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt(NoteKey + save.LocalOwnerUid, isWaiting ? 1 : 0);
        store.Flush();
    }

    static bool IsWaiting(SaveLoadDataManager save) => FindWaiting(save) is not null;

    static ActiveRunData? FindWaiting(SaveLoadDataManager save) =>
        save.Continues.Waiting is { activeRun: var run } && MayGoOn(run) ? run : null;

    static bool MayGoOn(ActiveRunData run) => run.progress.gameMode == GameModeType.Classic && Continues.MayGoOn(run);
}
