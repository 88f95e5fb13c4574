/// <summary>The four places for equipment on the hero, in the order of <see cref="EquipmentType"/>.</summary>
sealed class WornPlaces(params EquipmentSlotUI[] slots)
{
    static EquipmentManager Equipment => EquipmentManager.Instance;

    public IReadOnlyList<EquipmentSlotUI> All => slots;

    public EquipmentSlotUI this[EquipmentType type] => slots[(int)type];

    /// <param name="seek">Called when an empty place is touched, to show the pieces that fit there.</param>
    public void Show(Action<EquipmentInstance> choose, Action<EquipmentType> seek)
    {
        for (int i = 0; i < slots.Length; i++)
        {
            var type = (EquipmentType)i;
            if (Equipment.EquippedItems.GetValueOrDefault(type) is { } worn)
                slots[i].Setup(worn, _ => choose(worn));
            else
                slots[i].SetEmpty(allowClickWhenEmpty: true, _ => seek(type));
        }
        ShowLevels();
    }

    public void ShowLevels()
    {
        for (int i = 0; i < slots.Length; i++)
        {
            var type = (EquipmentType)i;
            slots[i].SetSlotEnforceChrome(Equipment.GetEquipmentSlotLevel(type), Equipment.CanRaiseSlot(type));
        }
    }
}
