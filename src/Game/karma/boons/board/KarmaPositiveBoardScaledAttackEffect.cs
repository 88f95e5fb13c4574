/// <summary>What lies on the board makes the hero strike harder.</summary>
public abstract class KarmaPositiveBoardScaledAttackEffect : KarmaPositiveBoardEffect
{
    protected abstract float GetTotalAttackPercentBonus(BingoManager bingo, BlessInstance?[,] board);

    protected sealed override IEnumerable<(StatType, StatModifier)> ChangesFor(
        BingoManager bingo,
        BlessInstance?[,] board
    ) =>
        GetTotalAttackPercentBonus(bingo, board) is > Least and var bonus
            ? [(StatType.Attack, new(bonus, ModifierType.Percent, this, StatModifierLayer.Etc))]
            : [];
}
