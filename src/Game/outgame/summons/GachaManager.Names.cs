/// <summary>Members that the game itself doesn't call, but code that builds on it may.</summary>
public sealed partial class GachaManager
{
    /// <summary>Told with the count, and how many draws bring a sure piece.</summary>
    public event Action<int, int>? OnEquipmentGachaPityChanged
    {
        add => ToSure.Changed += value;
        remove => ToSure.Changed -= value;
    }

    /// <summary>Told with the count, and how many draws let the player choose a piece.</summary>
    public event Action<int, int>? OnEquipmentGachaPickupEventChanged
    {
        add => ToChoice.Changed += value;
        remove => ToChoice.Changed -= value;
    }

    public Task<List<EquipmentItem>?> RequestEarringGacha(int count) =>
        _equipment.Draw(count, nameof(EquipmentType.Earring));

    public Task<List<EquipmentItem>?> RequestNecklaceGacha(int count) =>
        _equipment.Draw(count, nameof(EquipmentType.Necklace));

    public Task<List<EquipmentItem>?> RequestRingGacha(int count) => _equipment.Draw(count, nameof(EquipmentType.Ring));

    public Task<List<EquipmentItem>?> RequestBraceletGacha(int count) =>
        _equipment.Draw(count, nameof(EquipmentType.Bracelet));

    public Task<List<EquipmentItem>?> RequestSpecificItemPickupGacha(int count, int targetItemId) =>
        _equipment.Draw(count, All, targetItemId);

    /// <summary>Gives only the equipment that was in the box.</summary>
    public Task<List<EquipmentItem>?> RequestFreeGacha() => FreeBox.OpenForEquipment();
}
