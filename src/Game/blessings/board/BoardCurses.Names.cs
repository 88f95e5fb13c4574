using Engine;

/// <summary>Public members that the game itself doesn't call, but others may. All of them leave it to chance.</summary>
public sealed partial class BoardCurses
{
    public void CleanseRandomCursedSlots(int count)
    {
        foreach (int slot in Drawn(count, areCursed: true))
            CleanseSlot(slot);
    }

    public void AddRandomCursedSlots(int count)
    {
        List<int> drawn = Drawn(count, areCursed: false);
        foreach (int slot in drawn)
            GetCursedSlots()[slot] = true;
        if (drawn.Count > 0)
            board.TellBoardUpdated();
    }

    /// <summary>Lays the same number of curses on other slots.</summary>
    public void RerollAllCursedSlots() => InitializeCursedSlots(Count, notifyBoardUpdated: true);

    public void MoveRandomCursedSlot()
    {
        if (Drawn(1, areCursed: true) is not [int from] || Drawn(1, areCursed: false) is not [int to])
            return;
        (GetCursedSlots()[from], GetCursedSlots()[to]) = (false, true);
        TellCleansed(from);
        board.TellBoardUpdated();
    }

    List<int> Drawn(int count, bool areCursed)
    {
        bool[] cursed = GetCursedSlots();
        List<int> slots = [.. Enumerable.Range(0, cursed.Length).Where(slot => cursed[slot] == areCursed)];
        Game.Of<IChance>().Shuffle(slots);
        return [.. slots.Take(count)];
    }
}
