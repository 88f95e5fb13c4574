using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// Lifts curses from the camp's board when upgrades allow fewer than there are. Those of empty slots go first.
/// </summary>
sealed class SurplusCurses(BingoManager board)
{
    const int ReductionSalt = 27869;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>
    /// Lifts surplus curses, and returns which, for the camp to show. The same board always loses the same ones.
    /// </summary>
    public bool TryLiftToShow([NotNullWhen(true)] out bool[]? lifted)
    {
        (List<int> empty, List<int> taken) = CursedSlots();
        int seed = board.Curses.SeedOf(ReductionSalt, [.. empty.Concat(taken).Order()]);
        new SeededChance(seed).Shuffle(empty);
        new SeededChance(unchecked(seed * 31 + 17)).Shuffle(taken);
        List<int> removed = Lift([.. empty, .. taken]);
        lifted = null;
        if (removed.Count == 0)
            return false;
        lifted = [.. Enumerable.Range(0, board.TotalSlots).Select(removed.Contains)];
        board.Curses.SaveAndTell();
        return true;
    }

    /// <summary>
    /// Lifts surplus curses after an upgrade may have been bought in the camp, which will then show it. False if there
    /// are none.
    /// </summary>
    public bool TryLiftInCamp()
    {
        if (TutorialManager.Instance.IsTutorialActive || !Save.ShouldPersistHubPreparation())
            return false;
        (List<int> empty, List<int> taken) = CursedSlots();
        int before = empty.Count + taken.Count;
        List<int> removed = Lift([.. empty.OrderDescending(), .. taken.OrderDescending()]);
        if (removed.Count == 0)
            return false;
        Save.Progress.campCurseRevealShownThisCycle = false;
        board.Curses.SaveAndTell();
        Log.Info(
            $"[BingoManager] Reconciled camp starting curses with Astra reward. current={before} "
                + $"target={before - removed.Count} removed={removed.Count}"
        );
        return true;
    }

    (List<int> Empty, List<int> Taken) CursedSlots()
    {
        List<int> empty = [],
            taken = [];
        bool[] cursed = board.GetCursedSlots();
        BlessInstance?[,] now = board.GetCurrentBoardState();
        for (int slot = 0; slot < cursed.Length; slot++)
            if (cursed[slot])
                (now.At(slot) is null ? empty : taken).Add(slot);
        return (empty, taken);
    }

    List<int> Lift(List<int> inThisOrder)
    {
        int surplus = inThisOrder.Count - board.Curses.GetDefaultStartingCurseCount();
        List<int> lifted = [.. inThisOrder.Take(surplus)];
        foreach (int slot in lifted)
        {
            board.GetCursedSlots()[slot] = false;
            Save.Camp.Board.ForgetCurse(slot);
        }
        return lifted;
    }
}
