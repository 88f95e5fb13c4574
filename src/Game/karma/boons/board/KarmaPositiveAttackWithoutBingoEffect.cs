/// <summary>Lines give nothing any more, and the hero strikes harder.</summary>
public sealed class KarmaPositiveAttackWithoutBingoEffect : KarmaPositiveEffect
{
    public required float flatAttackPercent;

    public override void Begin(WorkingCard card)
    {
        card.SetStat(StatType.Attack, ModifierType.Percent, flatAttackPercent, StatModifierLayer.Etc);
        card.TuneRun(static run => run.BingoEffectsDisabled = true);
        BingoManager board = BingoManager.Instance;
        // Follows the flag, since grades worked out before it would still count the lines.
        board.RefreshBingoGradesAndNotify();
        // The end of the card changes what lines are worth too, so the grades are worked out
        // again.
        card.AtEnd(board.RefreshBingoGradesAndNotify);
    }

    public override object[] GetDescriptionArguments() => [Percent(flatAttackPercent)];
}
