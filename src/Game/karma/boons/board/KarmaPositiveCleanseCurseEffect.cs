public sealed class KarmaPositiveCleanseCurseEffect : KarmaPositiveEffect
{
    public required int count;

    public override bool ReapplyOnRespawn => false;

    public override void Apply(Player player)
    {
        BingoManager bingo = BingoManager.Instance;
        bool[] isCursed = bingo.GetCursedSlots();
        int[] cursed = [.. Enumerable.Range(0, isCursed.Length).Where(slot => isCursed[slot])];
        foreach (int slot in Draws.PickSome(cursed, count))
            bingo.Curses.CleanseSlot(slot);
    }

    public override object[] GetDescriptionArguments() => [count];
}
