/// <summary>
/// Raises the defence rate with the number of curses, worked out again at each board update: 2
/// curses at 0.05 give 0.1.
/// </summary>
public sealed class KarmaPositiveDefencePerCursedSlotEffect : KarmaPositiveBoardEffect
{
    public required float percentPerCursedSlot;

    protected override int NeededCurses => 1;

    public override object[] GetDescriptionArguments() => [Percent(percentPerCursedSlot)];

    protected override void Follow(WorkingCard card, BingoManager bingo, BlessInstance?[,] board) =>
        card.SetStat(StatType.DefenceRate, ModifierType.Const, bingo.Curses.Count * percentPerCursedSlot);
}
