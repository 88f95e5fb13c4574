/// <summary>An item that goes into the hero's bag.</summary>
public sealed class InventoryItem : Item
{
    protected override void Take(Pickup found)
    {
        base.Take(found);
        ItemManager.Instance.AddItem((ItemIDType)itemID, found.Times);
    }
}
