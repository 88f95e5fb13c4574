using System.Collections.Immutable;
using OutGame.Backend;

/// <summary>
/// The cells of the bag. When one thing changes, all others stay in their cells. Filling the bag anew sorts them.
/// </summary>
public sealed class CollectionBag
{
    /// <summary>These things come first, in this order.</summary>
    static readonly ImmutableArray<ItemIDType> _first =
    [
        .. AccountItems
            .In(ItemPlace.Wallet, ItemPlace.Keys, ItemPlace.Collection, ItemPlace.Bag, ItemPlace.Heroes)
            .Select(static known => known.Item),
    ];

    readonly List<CollectionEntry?> _places = [];

    /// <summary>All places, also the empty ones.</summary>
    public IReadOnlyList<CollectionEntry?> Places => _places;

    public int Count => _places.Count(static entry => entry is not null);

    /// <summary>
    /// Items of the account that the save keeps in the hero's bag. Only some of them are in <see cref="_first"/>.
    /// </summary>
    static HashSet<int> Others => PersistentItemManager.Instance.InBag;

    /// <summary>
    /// The count that the bag shows. It includes rewards that the player has claimed and the server hasn't confirmed
    /// yet.
    /// </summary>
    public static int Shown(ItemIDType item) =>
        item switch
        {
            ItemIDType.AccelerationTicket => ItemManager.Instance.GetItemCount(item)
                + ClaimPendingOverlay.GetPendingAccelerationTicket(),
            // The purse shows the same number.
            ItemIDType.StarGem => RewardSettlement.GetDisplayStarGem(),
            _ => ItemManager.Instance.GetItemCount(item),
        };

    /// <param name="leastPlaces">The number of cells; a bag with more things than that has more.</param>
    public void Fill(int leastPlaces)
    {
        _places.Clear();
        ItemDatabase items = DataManager.Instance.ItemDB;
        AddOwned(items);
        if (items.GetItemByID((int)ItemIDType.TimedChocolate) is { } chocolate)
            foreach (TimedChocolateBatch batch in TimedChocolateService.ActiveBatches)
                _places.Add(new(chocolate, batch.count, batch));
        while (_places.Count < leastPlaces)
            _places.Add(null);
    }

    /// <summary>Shows the new count of an item. One that is new takes the first free place.</summary>
    public void Update(ItemIDType item)
    {
        int count = Shown(item);
        CollectionEntry? shown = _places.Find(entry => entry?.Id == item && entry.TimedBatchId is null);
        if (shown is not null && count < 1)
            _places[_places.IndexOf(shown)] = null;
        else if (shown is not null)
            shown.Count = count;
        else if (count > 0 && IsListed(item) && DataManager.Instance.ItemDB.GetItemByID((int)item) is { } known)
        {
            int free = _places.IndexOf(null);
            if (free >= 0)
                _places[free] = new(known, count);
            else
                _places.Add(new(known, count));
        }
    }

    /// <summary>Finds a thing again after a change; null when it is gone.</summary>
    public CollectionEntry? Find(CollectionEntry? known) => known is null ? null : _places.Find(known.IsSameAs);

    /// <summary>False for things of a run, which lie in another bag.</summary>
    static bool IsListed(ItemIDType item) => _first.Contains(item) || Others.Contains((int)item);

    void AddOwned(ItemDatabase items)
    {
        foreach (ItemIDType item in _first)
            if (items.GetItemByID((int)item) is { } known)
                Add(known);
        // What the server has given without a line in AccountItems, such as the coins of a new event.
        foreach (Item item in items.All)
            if (
                item.itemCategory
                    is ItemCategory.Consumable
                        or ItemCategory.Material
                        or ItemCategory.Currency
                        or ItemCategory.CharacterFragment
                && Others.Contains(item.itemID)
                && !_first.Contains((ItemIDType)item.itemID)
            )
                Add(item);
    }

    void Add(Item item)
    {
        if (Shown((ItemIDType)item.itemID) is > 0 and var count)
            _places.Add(new(item, count));
    }
}
