/// <summary>
/// Raises attack by a percentage for each completed line: 3 lines at 0.1 give 0.3, none give 0.
/// </summary>
public sealed class KarmaPositiveAttackPerBingoLineEffect : KarmaPositiveBoardScaledAttackEffect
{
    public required float percentPerBingoLine;

    public override object[] GetDescriptionArguments() => [Percent(percentPerBingoLine)];

    protected override float GetTotalAttackPercentBonus(BingoManager bingo, BlessInstance?[,] board) =>
        percentPerBingoLine * bingo.CompletedLines.Count;
}
