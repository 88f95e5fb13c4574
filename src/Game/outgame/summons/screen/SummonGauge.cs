using Engine;

/// <summary>How many equipment draws the player has made towards a guaranteed piece.</summary>
public sealed class SummonGauge : Component
{
    public required Image filling;
    public required Text number;

    /// <summary>True for the piece of the week that he may choose, false for a piece of rank S.</summary>
    public bool isWeekly;

    protected override void Enabled()
    {
        GachaManager summons = GachaManager.Instance;
        summons.OnEquipmentGachaPityChanged += Show;
        summons.OnEquipmentGachaPickupEventChanged += Show;
        ShopManager.Instance.Box.Changed += Show;
        Show();
    }

    protected override void Disabled()
    {
        ShopManager.Instance.Box.Changed -= Show;
        GachaManager summons = GachaManager.Instance;
        summons.OnEquipmentGachaPityChanged -= Show;
        summons.OnEquipmentGachaPickupEventChanged -= Show;
    }

    /// <summary>The numbers stand in the save.</summary>
    void Show(int count, int target) => Show();

    void Show()
    {
        ServerAuthorityData counts = SaveLoadDataManager.Instance.Server;
        // Draws beyond the week's piece count towards the next one, so that number may be above its target.
        (int count, int target) = isWeekly
            ? (counts.equipmentPickupEventCount, counts.equipmentPickupEventTarget)
            : (counts.equipmentGachaPityCount, counts.equipmentGachaPityTarget);
        filling.filled = Math.Min(count, target) / (float)target;
        number.Show(isWeekly ? "shop.to_choice" : "shop.to_sure", count, target);
    }
}
