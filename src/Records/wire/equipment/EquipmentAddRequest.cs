/// <summary>A piece of equipment that was found.</summary>
public sealed class EquipmentAddRequest
{
    public int itemId;
    public int currentRarity;
    public int enhancementLevel;
    public string idempotencyKey = "";
}
