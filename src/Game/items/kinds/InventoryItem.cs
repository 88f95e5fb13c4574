/// <summary>Goes into the hero's bag as it is.</summary>
public sealed class InventoryItem : Item
{
    protected override void Take(Pickup found)
    {
        base.Take(found);
        ItemManager.Instance.AddItem((ItemIDType)itemID, found.Times);
    }
}
