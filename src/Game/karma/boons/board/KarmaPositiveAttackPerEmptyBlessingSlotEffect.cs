/// <summary>
/// Raises attack by a percentage for each unlocked slot without a blessing, so filling the board
/// shrinks the bonus.
/// </summary>
public sealed class KarmaPositiveAttackPerEmptyBlessingSlotEffect : KarmaPositiveBoardScaledAttackEffect
{
    public required float percentPerEmptySlot;

    public override object[] GetDescriptionArguments() => [Percent(percentPerEmptySlot)];

    protected override float GetTotalAttackPercentBonus(BingoManager bingo, BlessInstance?[,] board) =>
        percentPerEmptySlot * bingo.CountUnlockedEmptyBlessingSlots();
}
