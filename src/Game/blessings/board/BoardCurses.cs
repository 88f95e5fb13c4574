using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// The cursed slots of the board. A blessing that is placed on one breaks the curse and is destroyed by it. When the
/// game is started again in the camp, <see cref="CampBoard"/> restores the curses with which the stay there began; a
/// curse that was lifted for good must therefore be removed there too.
/// </summary>
public sealed partial class BoardCurses(BingoManager board)
{
    internal const int UsualNumber = 3;

    readonly SurplusCurses _surplus = new(board);

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public int Count => GetCursedSlots().Count(static isCursed => isCursed);

    /// <summary>The array of the run itself: changing it changes the run.</summary>
    public bool[] GetCursedSlots() =>
        board.currentBingoSize == BingoSize.Size4x4 ? Save.Runtime.cursedSlots : Save.Runtime.cursedSlots3x3;

    public bool IsSlotCursed(int index) => index >= 0 && index < board.TotalSlots && GetCursedSlots()[index];

    /// <summary>Whether any of these blessings lies on a curse, and so would be destroyed.</summary>
    public bool HoldBlessing(BlessInstance?[,] laid) => SlotsUnder(laid).Count > 0;

    /// <summary>The cursed slots on which these blessings lie.</summary>
    public List<int> SlotsUnder(BlessInstance?[,] laid)
    {
        bool[] cursed = GetCursedSlots();
        return [.. Enumerable.Range(0, cursed.Length).Where(slot => cursed[slot] && laid.At(slot) is not null)];
    }

    /// <summary>
    /// A copy without the blessings that curses will destroy, which complete no line. Nor do those that are hidden: a
    /// line would give them away.
    /// </summary>
    public BlessInstance?[,] WithoutDoomed(BlessInstance?[,] laid)
    {
        var rest = (BlessInstance?[,])laid.Clone();
        foreach (int slot in SlotsUnder(laid))
            rest.Put(slot, null);
        return KarmaHiddenBlessingVisual.VisibleBoard(rest);
    }

    public int GetBaseStartingCurseCountWithoutReductions() => board.currentBingoSize == BingoSize.Size4x4 ? 5 : 3;

    public int GetDefaultStartingCurseCount() =>
        Math.Max(
            1,
            GetBaseStartingCurseCountWithoutReductions()
                - AstraManager.Instance.GetRewardCount(AstraRewardType.RemoveStartingCurseSlot)
        );

    /// <summary>A seed that stays the same during one stay in the camp, for the same slots.</summary>
    /// <param name="salt">Lets each use have a sequence of its own.</param>
    internal int SeedOf(int salt, params ReadOnlySpan<int> slots)
    {
        unchecked
        {
            int seed = Save.Progress.campRunStartBlessSeed * 31 + salt + board.BoardDimension;
            foreach (int slot in slots)
                seed = seed * 31 + slot + 1;
            return seed == int.MinValue ? 0 : Math.Abs(seed);
        }
    }

    /// <summary>Called after each change that the board must show, and the save must hold.</summary>
    internal void SaveAndTell()
    {
        SaveSoon();
        board.TellBoardUpdated();
    }

    // One slot.

    public void CleanseSlot(int index) =>
        CleanseSlot(index, updateBoardImmediately: true, broadcastCleansedEvent: true);

    public void CleanseSlot(int index, bool updateBoardImmediately, bool broadcastCleansedEvent)
    {
        bool[] cursed = GetCursedSlots();
        if (index < 0 || index >= cursed.Length)
            return;
        bool wasCursed = cursed[index];
        cursed[index] = false;
        if (updateBoardImmediately)
            SaveAndTell();
        if (broadcastCleansedEvent && wasCursed)
            TellCleansed(index);
    }

    public void CurseSlot(int index)
    {
        bool[] cursed = GetCursedSlots();
        if (index < 0 || index >= cursed.Length)
            return;
        cursed[index] = true;
        SaveAndTell();
    }

    // At the start of a run.

    /// <summary>Replaces all curses with that many new ones, on random slots.</summary>
    public void InitializeCursedSlots(int curseCount, bool notifyBoardUpdated)
    {
        bool[] cursed = GetCursedSlots();
        Array.Clear(cursed);
        List<int> slots = [.. Enumerable.Range(0, cursed.Length)];
        Game.Of<IChance>().Shuffle(slots);
        foreach (int slot in slots.Take(curseCount))
            cursed[slot] = true;
        SaveSoon();
        if (notifyBoardUpdated)
            board.TellBoardUpdated();
    }

    public void InitializeCursedSlots(IEnumerable<int> cursedIndices)
    {
        bool[] cursed = GetCursedSlots();
        Array.Clear(cursed);
        foreach (int slot in cursedIndices)
            if (slot >= 0 && slot < cursed.Length)
                cursed[slot] = true;
        SaveAndTell();
    }

    /// <summary>
    /// Curses some slots of a board that has no curse, unless the player has lifted those with which his stay in the
    /// camp began.
    /// </summary>
    /// <param name="curseCount">3 stands for the usual number of the board, whatever its size.</param>
    public void EnsureCursedSlotsInitializedIfEmpty(int curseCount, bool notifyBoardUpdated)
    {
        if (TutorialManager.Instance.IsTutorialActive || GetCursedSlots().Contains(true))
            return;
        ProgressSave progress = Save.Progress;
        bool[] atStart =
            board.currentBingoSize == BingoSize.Size4x4
                ? progress.campRunStartCursedSlots4x4
                : progress.campRunStartCursedSlots3x3;
        bool wereLifted = progress.campRunStartBlessSeed > 0 && atStart.Contains(true);
        if (wereLifted || KarmaManager.HasSessionCurseRemovalCommitted)
            return;
        InitializeCursedSlots(
            curseCount == UsualNumber ? GetDefaultStartingCurseCount() : curseCount,
            notifyBoardUpdated
        );
    }

    // When upgrades allow fewer curses than there are.

    /// <inheritdoc cref="SurplusCurses.TryLiftToShow"/>
    public bool TryApplyStartingCurseReductionToCurrentSlots([NotNullWhen(true)] out bool[]? removedMask) =>
        _surplus.TryLiftToShow(out removedMask);

    /// <inheritdoc cref="SurplusCurses.TryLiftInCamp"/>
    public bool ReconcileStartingCurseReductionForCurrentCamp() => _surplus.TryLiftInCamp();

    // Blessings that lie on curses.

    /// <summary>
    /// Each blessing that lies on a curse breaks it and is destroyed, except jokers, which turn into another blessing.
    /// </summary>
    public void ResolveCursedSlotsWithBlessings()
    {
        BlessInstance?[,] now = board.GetCurrentBoardState();
        List<int> cleansed = SlotsUnder(now),
            byStone = [];
        if (cleansed.Count == 0)
            return;
        Save.Blessings.ChangeAsOne(() =>
        {
            foreach (int slot in cleansed)
            {
                GetCursedSlots()[slot] = false;
                BlessInstance blessing = now.At(slot)!; // Only such slots are cleansed here.
                if (blessing.TryTransformJokerBlessingAfterCurseBreak())
                    continue;
                board.targetPlayerBlesses!.RemoveBlessing(blessing.InstanceID); // Without a hero the board is empty.
                now.Put(slot, null);
                if (blessing.IsOfResonanceStone)
                    byStone.Add(slot);
            }
            board.UpdateBoardState(now);
            foreach (int slot in byStone)
                KarmaManager.RecordLegitimateCurseRemoval(slot);
        });
        foreach (int slot in cleansed)
            TellCleansed(slot);
    }

    void TellCleansed(int slot)
    {
        if (board.targetPlayerBlesses is { Hero: var hero })
            EventManager.Instance.BroadcastCursedSlotCleansed(hero, slot);
    }

    static void SaveSoon() => Save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
}
