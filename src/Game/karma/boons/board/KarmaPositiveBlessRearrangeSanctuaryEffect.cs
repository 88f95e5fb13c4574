/// <summary>The board can be rearranged anywhere, and at once if anything lies on it.</summary>
public sealed class KarmaPositiveBlessRearrangeSanctuaryEffect : KarmaPositiveEffect
{
    public override void Begin(WorkingCard card)
    {
        card.TuneRun(static run => run.CanOpenBlessRearrangeAnywhere = true);
        if (card.IsNew && BingoManager.Instance.HasBlessings)
            PopupCanvasManager.Instance.OpenBlessRearrange();
    }
}
