/// <summary>
/// Cleanses some cursed slots, picked by chance, when the card is taken.
/// </summary>
public sealed class KarmaPositiveCleanseCurseEffect : KarmaPositiveGiftEffect
{
    public required int count;

    protected override int NeededCurses => count;

    public override object[] GetDescriptionArguments() => [count];

    protected override void Give(Player hero)
    {
        BingoManager bingo = BingoManager.Instance;
        bool[] isCursed = bingo.GetCursedSlots();
        // Turns flags into slot numbers: true, false, true becomes 0 and 2, from which the slots
        // are picked.
        int[] cursed = [.. Enumerable.Range(0, isCursed.Length).Where(slot => isCursed[slot])];
        foreach (int slot in Draws.PickSome(cursed, count))
            bingo.Curses.CleanseSlot(slot);
    }
}
