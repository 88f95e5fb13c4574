/// <summary>Goes into the hero's bag as it is.</summary>
public sealed class InventoryItem : Item
{
    public override void OnPickup(
        Character character,
        int floorPickupEffectMultiplier,
        long pickupSpawnSeq,
        string lootObjectKey
    )
    {
        base.OnPickup(character, floorPickupEffectMultiplier, pickupSpawnSeq, lootObjectKey);
        ItemManager.Instance.AddItem((ItemIDType)itemID, Math.Max(1, floorPickupEffectMultiplier));
    }
}
