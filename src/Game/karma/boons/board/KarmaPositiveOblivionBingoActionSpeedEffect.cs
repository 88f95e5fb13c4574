/// <summary>A line of blessings that match everything makes the hero quick.</summary>
public sealed class KarmaPositiveOblivionBingoActionSpeedEffect : KarmaPositiveBoardEffect
{
    public required float speedBonus;

    /// <summary>The card only shows the sign, which a player may have met nowhere.</summary>
    protected override bool IsWorthIt =>
        BingoManager
            .Instance.GetCurrentBoardState()
            .Cast<BlessInstance?>()
            .Any(static one => one?.ActiveTags.Contains(BlessTag.Oblivion) == true);

    public override object[] GetDescriptionArguments() => [Percent(speedBonus)];

    protected override void Follow(WorkingCard card, BingoManager bingo, BlessInstance?[,] board)
    {
        // Looks at the board that came with the event, and one fitting line is enough: a second
        // adds nothing.
        bool hasLine = bingo.FindAllCompletedLines(board).Exists(line => MatchesEverything(line, board));
        // The 0 is set like a bonus, so that breaking the line takes the speed back.
        float bonus = hasLine ? speedBonus : 0;
        card.SetStat(StatType.MoveSpeed, ModifierType.Percent, bonus);
        card.SetStat(StatType.AttackSpeed, ModifierType.Percent, bonus);
        // The run gets the same number as the two stats, so all three must change together.
        card.TuneRun(run => run.OblivionBingoActionSpeedBonusPercent = bonus);
    }

    /// <summary>
    /// An empty slot gives null, which isn't true, so a line with a gap doesn't match.
    /// </summary>
    static bool MatchesEverything(BingoLine line, BlessInstance?[,] board) =>
        BingoLines
            .SlotsOf(line, board.GetLength(0))
            .TrueForAll(slot => board.At(slot)?.ActiveTags.Contains(BlessTag.Oblivion) == true);
}
