/// <summary>A line of blessings that match everything makes the hero quick.</summary>
public sealed class KarmaPositiveOblivionBingoActionSpeedEffect : KarmaPositiveBoardEffect
{
    public required float speedBonus;

    public override void CleanUp(Player player)
    {
        base.CleanUp(player);
        KarmaRuntimeModifiers.OblivionBingoActionSpeedBonusPercent = 0;
    }

    public override object[] GetDescriptionArguments() => [Percent(speedBonus)];

    protected override IEnumerable<(StatType, StatModifier)> ChangesFor(BingoManager bingo, BlessInstance?[,] board)
    {
        bool hasLine = bingo.FindAllCompletedLines(board).Exists(line => MatchesEverything(line, board));
        KarmaRuntimeModifiers.OblivionBingoActionSpeedBonusPercent = hasLine ? speedBonus : 0;
        return hasLine
            ?
            [
                (StatType.MoveSpeed, new(speedBonus, ModifierType.Percent, this, StatModifierLayer.Run)),
                (StatType.AttackSpeed, new(speedBonus, ModifierType.Percent, this, StatModifierLayer.Run)),
            ]
            : [];
    }

    static bool MatchesEverything(BingoLine line, BlessInstance?[,] board) =>
        BingoLines
            .SlotsOf(line, board.GetLength(0))
            .TrueForAll(slot => board.At(slot)?.ActiveTags.Contains(BlessTag.Oblivion) == true);
}
