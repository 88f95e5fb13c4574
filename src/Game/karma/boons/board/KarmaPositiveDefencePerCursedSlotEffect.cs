public sealed class KarmaPositiveDefencePerCursedSlotEffect : KarmaPositiveBoardEffect
{
    public required float percentPerCursedSlot;

    public override object[] GetDescriptionArguments() => [Percent(percentPerCursedSlot)];

    protected override IEnumerable<(StatType, StatModifier)> ChangesFor(BingoManager bingo, BlessInstance?[,] board) =>
        bingo.GetCursedSlots().Count(static isCursed => isCursed) * percentPerCursedSlot is > 0 and var bonus
            ? [(StatType.DefenceRate, new(bonus, ModifierType.Const, this, StatModifierLayer.Run))]
            : [];
}
