/// <summary>The board can be rearranged anywhere, and at once.</summary>
public sealed class KarmaPositiveBlessRearrangeSanctuaryEffect : KarmaPositiveEffect
{
    public override void Begin(WorkingCard card)
    {
        card.TuneRun(static run => run.CanOpenBlessRearrangeAnywhere = true);
        if (card.IsNew)
            PopupCanvasManager.Instance.OpenBlessRearrange();
    }
}
