/// <summary>What lies on the board makes the hero strike harder.</summary>
public abstract class KarmaPositiveBoardScaledAttackEffect : KarmaPositiveBoardEffect
{
    /// <summary>
    /// Returns the whole bonus for this board as a fraction, not the change since the last board. A
    /// board that earns nothing must give 0, which takes the earlier bonus back.
    /// </summary>
    protected abstract float GetTotalAttackPercentBonus(BingoManager bingo, BlessInstance?[,] board);

    protected sealed override void Follow(WorkingCard card, BingoManager bingo, BlessInstance?[,] board) =>
        card.SetStat(
            StatType.Attack,
            ModifierType.Percent,
            GetTotalAttackPercentBonus(bingo, board),
            StatModifierLayer.Etc
        );
}
