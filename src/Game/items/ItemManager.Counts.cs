using OutGame.Backend;

/// <summary>
/// How many of a thing the player has. What the server counts stands in its part of the save, the rest in the run's
/// bag.
/// </summary>
public partial class ItemManager
{
    public event Action<ItemIDType, int>? OnItemCountChanged;

    /// <summary>For a count that was changed elsewhere, as by an answer of the server.</summary>
    public void NotifyItemCountChanged(ItemIDType item, int count) => OnItemCountChanged?.Invoke(item, count);

    /// <summary>What was collected has changed: food, coins of events and fragments of equipment.</summary>
    public void NotifyAllPersistentChanged() => Tell(ItemPlace.Collection);

    /// <summary>
    /// After the save or the server has changed things behind its back: all that show a count read it again.
    /// </summary>
    public void BootFromSave(bool emitEvents)
    {
        if (!emitEvents)
            return;
        NotifyGoldChanged();
        NotifyKeysChanged();
        NotifyPickaxesChanged();
        Tell(ItemPlace.Collection, ItemPlace.Bag, ItemPlace.Heroes);
    }

    /// <summary>Wherever it is kept: in the purse of the account, loose in the hero's pocket, or in a bag.</summary>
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

    /// <summary>Others have doors of their own, which tell the server or the hero's pocket.</summary>
    public static bool LiesInBag(ItemIDType item) =>
        AccountItems.Of(item)?.Place is null or ItemPlace.Collection or ItemPlace.Bag or ItemPlace.Heroes;

    /// <summary>Only here: the server isn't told. A negative amount takes away, but never more than there is.</summary>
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

    /// <summary>Where it belongs, and tells whoever shows it.</summary>
    public void SetItemCount(SaveLoadDataManager save, ItemIDType item, int count)
    {
        KeepItemCount(save, item, count);
        NotifyItemCountChanged(item, count);
    }

    /// <summary>Whoever calls it tells the others, once all is written.</summary>
    public static void KeepItemCount(SaveLoadDataManager save, ItemIDType item, int count)
    {
        if (AccountItems.TrySetCount(save.Server, item, count))
            return;
        List<ItemStackSave> stacks = save.Runtime.inventory.items;
        ItemStackSave? stack = stacks.Find(stack => stack.itemId == (int)item);
        if (stack is null && count > 0)
            stacks.Add(new() { itemId = (int)item, quantity = count });
        else if (stack is not null && count > 0)
            stack.quantity = count;
        else if (stack is not null)
            stacks.Remove(stack);
    }

    void Tell(params IReadOnlyList<ItemPlace> places)
    {
        if (OnItemCountChanged is null)
            return;
        foreach (AccountItem known in AccountItems.In(places))
            NotifyItemCountChanged(known.Item, GetItemCount(known.Item));
    }
}
