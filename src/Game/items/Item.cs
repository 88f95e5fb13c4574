using Engine;

/// <summary>What can lie on a cell, be bought in a shop or be counted in a bag.</summary>
[Folder("items", Many = true)]
public class Item : ContentRecord, IPoolableData, IChecked
{
    /// <summary>A number of <see cref="ItemIDType"/>, also one without a name there.</summary>
    public required int itemID;
    public required TextRecord localizedName;
    public TextRecord? localizedDescription;
    public required ItemCategory itemCategory;
    public required Picture itemIcon;
    public ItemRarity displayRarity;
    public int basePrice;
    /// <summary>Items without a template of their own share one.</summary>
    public Template? worldPrefab;
    public PickupTargetType pickupTarget;
    public bool isUsable;
    public bool autoMagnetOnDrop;
    /// <summary>What must be open before a dropped item flies to the player by itself.</summary>
    public string? magnetGateId;

    public int PoolID => itemID;
    public Template? PoolPrefab => worldPrefab ?? DataManager.Instance?.ItemDB?.commonItemObjectPrefab;

    public void Check(ContentCheck check) => check.That(itemID > 0, itemID);
}

public enum PickupTargetType
{
    PlayerOnly = 0,
    AllCharacters = 1,
}
