/// <summary>One piece of equipment.</summary>
public sealed class EquipmentEntryFb
{
    public string instanceId = "";
    public int itemId;
    public int currentRarity;
    public int enhancementLevel;

    /// <summary>Empty when nobody wears it.</summary>
    public string equippedSlot = "";

    /// <summary>The piece can be neither merged nor deleted.</summary>
    public bool isProtected;
}
