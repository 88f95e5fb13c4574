/// <summary>Thorns grow on empty slots of the board.</summary>
public sealed class KarmaNegativeAddCurseEffect : KarmaNegativeLossEffect
{
    public required int count;

    public override object[] GetDescriptionArguments() => [count];

    /// <summary>
    /// With a count of 3 and only two free slots the curse can't be paid.
    /// </summary>
    protected override bool CanBePaid => FreeSlots().Length >= count;

    protected override void Take(Player player)
    {
        // The free slots are gathered in an array before the first is cursed, so cursing can't
        // disturb the picking.
        foreach (int slot in Draws.PickSome(FreeSlots(), count))
            BingoManager.Instance.Curses.CurseSlot(slot);
    }

    /// <summary>
    /// A slot that is empty but cursed already doesn't count.
    /// </summary>
    static int[] FreeSlots()
    {
        BingoManager board = BingoManager.Instance;
        BlessInstance?[,] laid = board.GetCurrentBoardState();
        return
        [
            .. Enumerable
                .Range(0, laid.Length)
                .Where(slot => laid.At(slot) is null && !board.Curses.IsSlotCursed(slot)),
        ];
    }
}
