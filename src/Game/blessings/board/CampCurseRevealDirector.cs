using System.Collections;
using Engine;

/// <summary>
/// Shows once for each stay in the camp what Astra's upgrades do: first the board shows all curses that there would be
/// without them, then the lifted ones crack, one after the other.
/// </summary>
public static class CampCurseRevealDirector
{
    const float InitialHoldSeconds = 0.55f,
        BreakStaggerSeconds = 0.3f,
        FinalHoldSeconds = 0.8f;
    const int RevealSalt = 16337;

    /// <summary>
    /// Works out what to show, and lifts surplus curses if that hasn't been done yet. False if there is nothing to
    /// show.
    /// </summary>
    /// <param name="fakeMask">The slots whose curses will crack.</param>
    /// <param name="initialOverlay">The slots that look cursed at first.</param>
    public static bool TryBuildReveal(out bool[] fakeMask, out bool[] initialOverlay)
    {
        (fakeMask, initialOverlay) = ([], []);
        if (
            SaveLoadDataManager.Instance.CurrentStage != StageType.Camp
            || SaveLoadDataManager.Instance.CurrentGameMode != GameModeType.Normal
            || SaveLoadDataManager.Instance.Progress
                is not { campRunStartBlessSeed: > 0, campCurseRevealShownThisCycle: false }
            || TutorialManager.Instance.IsTutorialActive
        )
            return false;
        BingoManager board = BingoManager.Instance;
        // Where earlier lifted curses lay isn't saved, so free slots stand in for them: always the same ones during a
        // stay.
        fakeMask = board.Curses.TryApplyStartingCurseReductionToCurrentSlots(out bool[]? removed)
            ? removed
            : LiftedCurses(board);
        bool[] cracking = fakeMask;
        initialOverlay = [.. board.GetCursedSlots().Select((isCursed, slot) => isCursed || cracking[slot])];
        return cracking.Contains(true);
    }

    public static IEnumerator Co_Play(BingoBoardView boardView, bool[] fakeMask, bool[] liveOverlay, Action onComplete)
    {
        yield return Wait.RealSeconds(InitialHoldSeconds);
        for (int slot = 0; slot < fakeMask.Length; slot++)
        {
            if (!fakeMask[slot])
                continue;
            liveOverlay[slot] = false;
            boardView.BreakCurse(slot);
            yield return Wait.RealSeconds(BreakStaggerSeconds);
        }
        yield return Wait.RealSeconds(FinalHoldSeconds);
        SaveLoadDataManager.Instance.MarkCampCurseRevealShown();
        onComplete();
    }

    static bool[] LiftedCurses(BingoManager board)
    {
        bool[] cursed = board.GetCursedSlots();
        BlessInstance?[,] now = board.GetCurrentBoardState();
        // The number comes from the upgrades, not from the board, where the player may have broken some curses himself.
        int lifted =
            board.Curses.GetBaseStartingCurseCountWithoutReductions() - board.Curses.GetDefaultStartingCurseCount();
        List<int> free = [.. Enumerable.Range(0, cursed.Length).Where(slot => !cursed[slot] && now.At(slot) is null)];
        var mask = new bool[cursed.Length];
        foreach (int slot in new SeededChance(board.Curses.SeedOf(RevealSalt)).PickSome(free, lifted))
            mask[slot] = true;
        return mask;
    }
}
