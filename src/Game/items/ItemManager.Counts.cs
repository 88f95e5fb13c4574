using OutGame.Backend;

/// <summary>
/// Says how many of an item the player has. Counts that the server keeps stand in its part of the save, all others in
/// the run's bag.
/// </summary>
public partial class ItemManager
{
    public event Action<ItemIDType, int>? OnItemCountChanged;

    /// <summary>For a count that was changed elsewhere, for example by an answer of the server.</summary>
    public void NotifyItemCountChanged(ItemIDType item, int count) => OnItemCountChanged?.Invoke(item, count);

    /// <summary>
    /// Tells that collected things may have changed: food, coins of events and fragments of equipment.
    /// </summary>
    public void NotifyAllPersistentChanged() => Tell(ItemPlace.Collection);

    /// <summary>Tells all counts anew, after the save or the server has changed some of them directly.</summary>
    public void BootFromSave(bool emitEvents)
    {
        if (!emitEvents)
            return;
        NotifyGoldChanged();
        NotifyKeysChanged();
        NotifyPickaxesChanged();
        Tell(ItemPlace.Collection, ItemPlace.Bag, ItemPlace.Heroes);
    }

    /// <summary>
    /// The count of any item, whether it lies in the account's purse, in the hero's pocket or in a bag.
    /// </summary>
    public int GetItemCount(ItemIDType itemID)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        return itemID switch
        {
            ItemIDType.GoldCoin => Gold,
            ItemIDType.Key => Keys,
            ItemIDType.PickAxe => Pickaxes,
            ItemIDType.TimedChocolate => TimedChocolateService.Count,
            _ when AccountItems.Of(itemID) is { Count: { } place } => place(save.Server),
            _ => Math.Max(0, save.Runtime.inventory.items.Find(stack => stack.itemId == (int)itemID)?.quantity ?? 0),
        };
    }

    /// <summary>Whether <see cref="AddItem"/> can change the count of the item.</summary>
    public static bool LiesInBag(ItemIDType item) =>
        AccountItems.Of(item)?.Place is null or ItemPlace.Collection or ItemPlace.Bag or ItemPlace.Heroes;

    /// <summary>
    /// Changes the number on this device only. A negative amount takes away, but never more than there is.
    /// </summary>
    public void AddItem(ItemIDType itemID, int amount)
    {
        if (!LiesInBag(itemID))
            throw new InvalidOperationException($"{itemID} lies in no bag. Use GrantRewardAsync.");
        if (amount == 0)
            return;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        SetItemCount(save, itemID, Sum(GetItemCount(itemID), amount));
        if (amount > 0)
            save.MarkPendingCollectionInventoryPin();
        KeepPurse();
    }

    /// <summary>Stores the count where it belongs, and tells the listeners.</summary>
    public void SetItemCount(SaveLoadDataManager save, ItemIDType item, int count)
    {
        KeepItemCount(save, item, count);
        NotifyItemCountChanged(item, count);
    }

    /// <summary>Only stores the count. The caller tells the listeners once all is written.</summary>
    public static void KeepItemCount(SaveLoadDataManager save, ItemIDType item, int count)
    {
        if (AccountItems.TrySetCount(save.Server, item, count))
            return;
        List<ItemStackSave> stacks = save.Runtime.inventory.items;
        if (count < 1)
            stacks.RemoveAll(stack => stack.itemId == (int)item);
        else if (stacks.Find(stack => stack.itemId == (int)item) is { } kept)
            kept.quantity = count;
        else
            stacks.Add(new() { itemId = (int)item, quantity = count });
    }

    void Tell(params IReadOnlyList<ItemPlace> places)
    {
        if (OnItemCountChanged is null)
            return;
        foreach (AccountItem known in AccountItems.In(places))
            NotifyItemCountChanged(known.Item, GetItemCount(known.Item));
    }
}
