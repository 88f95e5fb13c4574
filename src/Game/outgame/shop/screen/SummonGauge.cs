using Engine;

/// <summary>How many draws of equipment there were towards something that is sure to come.</summary>
public sealed class SummonGauge : Component
{
    public required Image filling;
    public required Text number;

    /// <summary>Towards a piece of the week; otherwise towards one of the best.</summary>
    public bool isWeekly;

    ISummons? _summons;

    protected override void Enabled()
    {
        if ((_summons = Game.Find<ISummons>()) is { } summons) summons.CountersChanged += Show;
        Show();
    }

    protected override void Disabled()
    {
        if (_summons is { } summons) summons.CountersChanged -= Show;
    }

    void Show()
    {
        if (SaveLoadDataManager.InstanceOrNone is not { Server: var counts }) return;
        int target = Math.Max(1, isWeekly ? counts.equipmentPickupEventTarget : counts.equipmentGachaPityTarget);
        // Draws beyond the week's piece count towards the next one.
        int count = isWeekly ? Math.Max(0, counts.equipmentPickupEventCount) : Math.Clamp(counts.equipmentGachaPityCount, 0, target);
        filling.filled = Math.Min(count, target) / (float)target;
        number.Value = $"{count}/{target}";
    }
}
