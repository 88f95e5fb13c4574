/// <summary>What can lie on a cell, be bought in a shop or be counted in a bag.</summary>
public class Item
{
    /// <summary>A number of <see cref="ItemIDType"/>, also one without a name there.</summary>
    public required int itemID;
    public required string localizedName;
    public string? localizedDescription;
    public required ItemCategory itemCategory;
    public required string itemIcon;
    public ItemRarity displayRarity;
    public int basePrice;
    /// <summary>Items without a template of their own share one.</summary>
    public string? worldPrefab;
    public PickupTargetType pickupTarget;
    public bool isUsable;
    public bool autoMagnetOnDrop;
    /// <summary>What must be open before a dropped item flies to the player by itself.</summary>
    public string? magnetGateId;
}

public enum PickupTargetType
{
    PlayerOnly = 0,
    AllCharacters = 1,
}
