/// <summary>One piece of equipment that the account owns.</summary>
public sealed class EquipmentSaveData
{
    public bool isProtected;
    public int itemId;
    public string? instanceId;
    public int rarity;
    public int enhancementLevel;
    public bool isEquipped;
}
