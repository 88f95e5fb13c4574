/// <summary>Members that the game itself doesn't call, but code that builds on it may.</summary>
public sealed partial class GachaManager
{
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
