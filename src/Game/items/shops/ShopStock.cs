using Engine;

/// <summary>
/// The goods of one merchant. They are drawn once and kept with the room, so that the player finds the same goods at
/// the same prices when he comes back or goes on with the run later.
/// </summary>
public sealed class ShopStock
{
    const int MostDraws = 20;

    readonly ShopGoods _goods;
    readonly RoomController? _room;

    public ShopStock(ShopGoods goods, LootTable pool, RoomController? room, string key, int places)
    {
        _goods = goods;
        Pool = pool;
        _room = room;
        Key = key;
        if (!TryRestore(places))
            Roll(places);
    }

    public string Key { get; }
    public LootTable Pool { get; }
    public List<ShopItemRuntimeData> Places { get; } = [];
    public int RerollCount { get; private set; }

    /// <summary>Whether something is paid for, but not yet handed over. Until then there are no new goods.</summary>
    public bool IsOwing => Places.Exists(place => place.IsOwed);

    public void Reroll()
    {
        RerollCount++;
        Roll(Places.Count);
    }

    /// <summary>Called after each change, so that one save has both the goods and what the hero got.</summary>
    public void Keep()
    {
        if (!SaveLoadDataManager.Instance.ShouldPersistRunSnapshot())
            return;
        _room?.Records.SaveZerizShopStock(
            new()
            {
                objectKey = Key,
                rerollCount = RerollCount,
                itemIds = Places.ConvertAll(place => place.item?.itemID ?? 0),
                finalPrices = Places.ConvertAll(place => place.finalPrice),
                discounted = Places.ConvertAll(place => place.isDiscounted),
                sold = Places.ConvertAll(place => place.isSold),
                blessings = Places.ConvertAll(place =>
                    place.blessing is { } blessing ? BlessSaveDataUtility.FromInstance(blessing) : null
                ),
            },
            persistImmediately: true
        );
    }

    /// <summary>
    /// Takes the goods from the save. Its lists may be shorter than the counter, and may name items that no longer
    /// exist.
    /// </summary>
    bool TryRestore(int places)
    {
        if (
            _room is null
            || !_room.Records.TryGetZerizShopStock(Key, out ZerizShopStockSave? saved)
            || saved.itemIds.Count == 0
        )
            return false;
        RerollCount = Math.Max(0, saved.rerollCount);
        for (int i = 0; i < places; i++)
            Places.Add(Restore(saved, i));
        bool isComplete = true;
        foreach (ShopItemRuntimeData place in Places)
            if (place is { item: Bless record, isSold: false, blessing: null })
            {
                place.blessing = new(record, 1);
                isComplete = false;
            }
        if (!isComplete)
            Keep();
        return true;
    }

    static ShopItemRuntimeData Restore(ZerizShopStockSave saved, int place)
    {
        if (DataManager.Instance.ItemDB.GetItemByID(saved.itemIds.ElementAtOrDefault(place)) is not { } item)
            return new() { isSold = true };
        var restored = new ShopItemRuntimeData
        {
            item = item,
            finalPrice = place < saved.finalPrices.Count ? saved.finalPrices[place] : item.basePrice,
            isDiscounted = saved.discounted.ElementAtOrDefault(place),
            isSold = saved.sold.ElementAtOrDefault(place),
        };
        // If the power failed between two saves, the blessing may already lie on the board and still be owed here.
        if (
            item is Bless
            && saved.blessings.ElementAtOrDefault(place) is { instanceId.Length: > 0 } known
            && known.itemId == item.itemID
            && (!restored.isSold || !IsOnBoard(known.instanceId))
        )
            restored.blessing = BlessSaveDataUtility.ToInstance(known);
        return restored;
    }

    void Roll(int places)
    {
        IChance chance = Game.Of<IChance>();
        Places.Clear();
        for (int i = 0; i < places; i++)
            Places.Add(Draw(chance));
        LayOutBlessing(chance);
        Keep();
    }

    ShopItemRuntimeData Draw(IChance chance)
    {
        Item? item = null;
        for (int draw = 0; draw < MostDraws && item is null; draw++)
            item = Pool.GetDrop();
        if (item is null)
            return new() { isSold = true };
        bool isSale = chance.NextDouble() < _goods.saleChance;
        return new()
        {
            item = item,
            isDiscounted = isSale,
            finalPrice = isSale ? (int)MathF.Round(item.basePrice * _goods.salePart) : item.basePrice,
            blessing = item is Bless record ? new(record, 1) : null,
        };
    }

    /// <summary>May replace one of the goods by a blessing.</summary>
    void LayOutBlessing(IChance chance)
    {
        if (Places.Count == 0 || chance.Part() > _goods.blessingOfferChance)
            return;
        int place = _goods.fixedBlessingSlotIndex is { } only
            ? Math.Clamp(only, 0, Places.Count - 1)
            : chance.Next(0, Places.Count);
        if (
            _goods.cure is { } cure
            && BingoManager.Instance.GetCursedSlots().Contains(true)
            && chance.Part() < _goods.cureChance
        )
            Places[place] = new()
            {
                item = cure,
                finalPrice = cure.basePrice,
                blessing = new(cure, 1),
            };
        else if (BlessingDraw.Draw(chance, _goods.blessingTierWeights) is not { } blessing)
            Log.Warning("[ZerizShop][Bless] no eligible blessing candidate.");
        else
            Places[place] = new()
            {
                item = blessing,
                finalPrice = _goods.GetBlessPriceByTier(blessing.unlockTier),
                blessing = new(blessing, 1),
            };
    }

    static bool IsOnBoard(string id)
    {
        foreach (BlessInstance? laid in BingoManager.Instance.GetCurrentBoardState())
            if (laid?.InstanceID == id)
                return true;
        return false;
    }
}
