/// <summary>A line of blessings that match everything makes the hero quick.</summary>
public sealed class KarmaPositiveOblivionBingoActionSpeedEffect : KarmaPositiveBoardEffect
{
    public required float speedBonus;

    public override object[] GetDescriptionArguments() => [Percent(speedBonus)];

    protected override IEnumerable<(StatType, StatModifier)> ChangesFor(BingoManager bingo, BlessInstance?[,] board)
    {
        if (!bingo.FindAllCompletedLines(board).Exists(line => MatchesEverything(line, board)))
            yield break;
        yield return (StatType.MoveSpeed, new(speedBonus, ModifierType.Percent, this, StatModifierLayer.Run));
        yield return (StatType.AttackSpeed, new(speedBonus, ModifierType.Percent, this, StatModifierLayer.Run));
    }

    static bool MatchesEverything(BingoLine line, BlessInstance?[,] board) =>
        BingoLines
            .SlotsOf(line, board.GetLength(0))
            .TrueForAll(slot => board.At(slot)?.ActiveTags.Contains(BlessTag.Oblivion) == true);
}
