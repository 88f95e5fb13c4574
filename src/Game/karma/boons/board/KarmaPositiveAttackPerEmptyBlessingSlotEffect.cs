public sealed class KarmaPositiveAttackPerEmptyBlessingSlotEffect : KarmaPositiveBoardScaledAttackEffect
{
    public float percentPerEmptySlot = 0.1f;

    public override object[] GetDescriptionArguments() => [Percent(percentPerEmptySlot)];

    protected override float GetTotalAttackPercentBonus(BingoManager bingo, BlessInstance?[,] board) =>
        percentPerEmptySlot * bingo.CountUnlockedEmptyBlessingSlots();
}
