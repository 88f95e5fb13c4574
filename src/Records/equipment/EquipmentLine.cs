/// <summary>
/// A piece of equipment in all its steps, as far as the server must know it. Each step is an item of its own.
/// </summary>
public abstract class EquipmentLine : ContentRecord
{
    public const string Folder = "equipment/pieces";

    public required EquipmentType slot;

    /// <summary>The number that tells this piece from the others of its slot.</summary>
    public required int line;

    /// <summary>The lowest rarity in which this piece exists.</summary>
    public ItemRarity firstRarity;

    /// <summary>The best pieces exist only in high rarities.</summary>
    public bool IsSRank => firstRarity >= ItemRarity.Unique;
}
