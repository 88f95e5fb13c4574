/// <summary>A line of blessings that match everything makes the hero quick.</summary>
public sealed class KarmaPositiveOblivionBingoActionSpeedEffect : KarmaPositiveBoardEffect
{
    const float BonusPercent = 0.3f;

    public override object[] GetDescriptionArguments() => [Percent(BonusPercent)];

    protected override IEnumerable<(StatType, StatModifier)> ChangesFor(BingoManager bingo, BlessInstance?[,] board)
    {
        if (
            !bingo
                .FindAllCompletedLines(board)
                .Exists(line =>
                    BingoLines
                        .SlotsOf(line, board.GetLength(0))
                        .TrueForAll(slot => board.At(slot)?.ActiveTags.Contains(BlessTag.Oblivion) == true)
                )
        )
            yield break;
        yield return (StatType.MoveSpeed, new(BonusPercent, ModifierType.Percent, this, StatModifierLayer.Run));
        yield return (StatType.AttackSpeed, new(BonusPercent, ModifierType.Percent, this, StatModifierLayer.Run));
    }
}
