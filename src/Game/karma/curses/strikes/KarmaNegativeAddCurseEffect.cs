/// <summary>Thorns grow on empty slots of the board.</summary>
public sealed class KarmaNegativeAddCurseEffect : KarmaNegativeLossEffect
{
    public required int count;

    public override object[] GetDescriptionArguments() => [count];

    protected override void Take(Player player)
    {
        BingoManager board = BingoManager.Instance;
        BlessInstance?[,] laid = board.GetCurrentBoardState();
        int[] free =
        [
            .. Enumerable
                .Range(0, laid.Length)
                .Where(slot => laid.At(slot) is null && !board.Curses.IsSlotCursed(slot)),
        ];
        foreach (int slot in Draws.PickSome(free, count))
            board.Curses.CurseSlot(slot);
    }
}
