public sealed class KarmaPositiveCleanseCurseEffect : KarmaPositiveEffect
{
    public required int count;

    public override bool ReapplyOnRespawn => false;

    public override void Apply(Player player)
    {
        BingoManager bingo = BingoManager.Instance;
        bool[] isCursed = bingo.GetCursedSlots();
        foreach (
            int slot in Draws.PickSome([.. Enumerable.Range(0, isCursed.Length).Where(slot => isCursed[slot])], count)
        )
            bingo.Curses.CleanseSlot(slot);
    }

    public override object[] GetDescriptionArguments() => [count];
}
