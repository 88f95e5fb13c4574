using Engine;

/// <summary>How many equipment draws the player has made towards a guaranteed piece.</summary>
public sealed class SummonGauge : Component
{
    public required Image filling;
    public required Text number;

    /// <summary>True for the piece of the week that he may choose, false for a piece of rank S.</summary>
    public bool isWeekly;

    DrawCount Draws => isWeekly ? GachaManager.Instance.ToChoice : GachaManager.Instance.ToSure;

    protected override void Enabled()
    {
        Draws.Changed += Show;
        Show(Draws.Count, Draws.Target);
    }

    protected override void Disabled() => Draws.Changed -= Show;

    void Show(int count, int target)
    {
        filling.filled = Math.Min(count, target) / (float)target;
        number.Show(isWeekly ? "shop.to_choice" : "shop.to_sure", count, target);
    }
}
