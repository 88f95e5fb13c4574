/// <summary>The hero strikes harder while his board is full, without a line and without a curse.</summary>
public sealed class KarmaPositiveAttackOnFullNoBingoNoCurseEffect : KarmaPositiveBoardScaledAttackEffect
{
    public required float bonusAttackPercent;

    public override object[] GetDescriptionArguments() => [Percent(bonusAttackPercent)];

    protected override float GetTotalAttackPercentBonus(BingoManager bingo, BlessInstance?[,] board) =>
        bingo.CompletedLines.Count == 0
        && !bingo.GetCursedSlots().Contains(true)
        && board.Cast<BlessInstance?>().All(static blessing => blessing is not null)
            ? bonusAttackPercent
            : 0;
}
