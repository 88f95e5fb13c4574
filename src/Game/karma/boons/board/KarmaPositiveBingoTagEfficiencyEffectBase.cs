/// <summary>Lines of one tag raise their blessings by one grade more.</summary>
public abstract class KarmaPositiveBingoTagEfficiencyEffectBase : KarmaPositiveEffect
{
    const int EfficiencyDelta = 1;

    public abstract BlessTag TargetTag { get; }

    public override void Begin(WorkingCard card)
    {
        card.TuneRun(run =>
        {
            Dictionary<BlessTag, int> bonuses = run.BingoTagEfficiencyBonuses;
            // A tag without an entry counts as 0, so the first card stores 1 and a second one for
            // the same tag 2.
            bonuses[TargetTag] = bonuses.GetValueOrDefault(TargetTag) + EfficiencyDelta;
        });
        BingoManager board = BingoManager.Instance;
        // Comes after the bonus is stored, or the grades would be worked out without it.
        board.RefreshBingoGradesAndNotify();
        card.AtEnd(board.RefreshBingoGradesAndNotify);
    }

    public override object[] GetDescriptionArguments() => [EfficiencyDelta];
}
