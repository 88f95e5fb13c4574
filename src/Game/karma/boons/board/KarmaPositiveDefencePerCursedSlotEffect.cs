public sealed class KarmaPositiveDefencePerCursedSlotEffect : KarmaPositiveBoardEffect
{
    public required float percentPerCursedSlot;

    public override object[] GetDescriptionArguments() => [Percent(percentPerCursedSlot)];

    protected override void Follow(WorkingCard card, BingoManager bingo, BlessInstance?[,] board) =>
        card.SetStat(
            StatType.DefenceRate,
            ModifierType.Const,
            bingo.GetCursedSlots().Count(static isCursed => isCursed) * percentPerCursedSlot
        );
}
