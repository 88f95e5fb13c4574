using Engine;

/// <summary>The four places for equipment on the hero, in the order of <see cref="EquipmentType"/>.</summary>
sealed class WornPlaces(params EquipmentSlotUI[] slots)
{
    static EquipmentManager Equipment => EquipmentManager.Instance;
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    public IReadOnlyList<EquipmentSlotUI> All => slots;

    public EquipmentSlotUI this[EquipmentType type] => slots[(int)type];

    /// <param name="seek">Called when an empty place is touched, to show the pieces that fit there.</param>
    public void Show(Action<EquipmentInstance?> choose, Action<EquipmentType> seek)
    {
        for (int i = 0; i < slots.Length; i++)
        {
            var type = (EquipmentType)i;
            if (Equipment.EquippedItems.GetValueOrDefault(type) is { } worn)
                slots[i].Setup(worn, choose);
            else
                slots[i].SetEmpty(allowClickWhenEmpty: true, _ => seek(type));
        }
        ShowLevels();
    }

    public void ShowLevels()
    {
        var prices = Game.Of<Content>()
            .Get<EquipmentSlotUpgradeCostConfig>(EquipmentSlotUpgradeCostConfig.ResourceName);
        for (int i = 0; i < slots.Length; i++)
        {
            int level = Equipment.GetEquipmentSlotLevel((EquipmentType)i);
            bool canRise =
                level < EquipmentSlotUpgradeCostConfig.MaxLevel && Purse.Grindstone >= prices.GetCostForStep(level);
            slots[i].SetSlotEnforceChrome(level, canRise);
        }
    }
}
