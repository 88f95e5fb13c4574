using System.Collections;
using Engine;

/// <summary>
/// Once for each stay in the camp, its board shows all curses that there would be, and those that Astra has lifted
/// crack one after the other.
/// </summary>
public static class CampCurseRevealDirector
{
    const float InitialHoldSeconds = 0.55f,
        BreakStaggerSeconds = 0.3f,
        FinalHoldSeconds = 0.8f;

    /// <summary>Lifts the curses that are due at this moment, if any are left.</summary>
    /// <param name="fakeMask">The slots whose curses will crack.</param>
    /// <param name="initialOverlay">All that are shown before.</param>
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
        // Nobody remembers where curses lay that were lifted earlier. Free slots show them, always the same ones.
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
        // Not those that are missing now: the player may have broken some himself.
        int lifted =
            board.Curses.GetBaseStartingCurseCountWithoutReductions() - board.Curses.GetDefaultStartingCurseCount();
        List<int> free = [.. Enumerable.Range(0, cursed.Length).Where(slot => !cursed[slot] && now.At(slot) is null)];
        var mask = new bool[cursed.Length];
        foreach (int slot in new SeededChance(StableSeed(board)).PickSome(free, lifted))
            mask[slot] = true;
        return mask;
    }

    static int StableSeed(BingoManager board)
    {
        int seed = unchecked(
            SaveLoadDataManager.Instance.Progress.campRunStartBlessSeed * 31 + 16337 + board.BoardDimension
        );
        return seed == int.MinValue ? 0 : Math.Abs(seed);
    }
}
