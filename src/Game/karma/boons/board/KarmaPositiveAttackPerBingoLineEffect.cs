public sealed class KarmaPositiveAttackPerBingoLineEffect : KarmaPositiveBoardScaledAttackEffect
{
    public float percentPerBingoLine = 0.1f;

    public override object[] GetDescriptionArguments() => [Percent(percentPerBingoLine)];

    protected override float GetTotalAttackPercentBonus(BingoManager bingo, BlessInstance?[,] board) =>
        percentPerBingoLine * bingo.CompletedLines.Count;
}
