using System.Diagnostics.CodeAnalysis;
using System.Numerics;

/// <summary>
/// What the save of the run remembers of one room, so that a continued run finds it as it was. Things are known by
/// their object keys. For a room that isn't in the save yet, nothing is remembered.
/// </summary>
public sealed class RoomRecords(RoomController room)
{
    /// <summary>Ends the key of a foe that has fallen and comes back.</summary>
    const string Paid = "#paid";

    /// <summary>False for lessons, the camp and other modes, which start afresh each time.</summary>
    static bool GoesOn =>
        SaveLoadDataManager.Instance.CurrentStage is not StageType.Tutorial
        && SaveLoadDataManager.Instance.Checkpoints.CanRunBeContinued;

    Vector2 Corner => new(room.roomData.gridPosition.x, room.roomData.gridPosition.y);

    /// <summary>Looked up each time, since another save has other records.</summary>
    RoomMinimalSave? Record
    {
        get
        {
            SaveLoadDataManager save = SaveLoadDataManager.Instance;
            int key = StageManager.GetStableRoomSaveKey(room.roomData, save.Progress);
            return save.Progress.rooms.Find(known => known.floorIndex == key);
        }
    }

    // Things that are gone or empty, and things that are open but still owe their reward.

    public bool IsObjectConsumed(string? objectKey) =>
        Has(objectKey, out RoomMinimalSave? record) && record.consumedObjectKeys.Contains(objectKey);

    public bool IsObjectRewardPending(string? objectKey) =>
        Has(objectKey, out RoomMinimalSave? record) && record.pendingRewardObjectKeys.Contains(objectKey);

    /// <param name="persistImmediately">
    /// Saves soon. Otherwise the change waits until the rooms are saved anyway.
    /// </param>
    public void MarkObjectConsumed(string? objectKey, bool persistImmediately)
    {
        if (!Has(objectKey, out RoomMinimalSave? record))
            return;
        bool isNew = !record.consumedObjectKeys.Contains(objectKey);
        if (isNew)
            record.consumedObjectKeys.Add(objectKey);
        if (record.pendingRewardObjectKeys.Remove(objectKey) || isNew)
            Keep(persistImmediately);
    }

    public void MarkObjectRewardPending(string? objectKey, bool persistImmediately)
    {
        if (
            !Has(objectKey, out RoomMinimalSave? record)
            || record.consumedObjectKeys.Contains(objectKey)
            || record.pendingRewardObjectKeys.Contains(objectKey)
        )
            return;
        record.pendingRewardObjectKeys.Add(objectKey);
        Keep(persistImmediately);
    }

    /// <summary>The room was cleared in this run, so its doors stay open.</summary>
    public bool IsCleared => GoesOn && Record is { isCleared: true };

    public void MarkCleared()
    {
        if (GoesOn && Record is { } record)
            record.isCleared = true;
    }

    // Foes that have fallen before the room was cleared. What the hero got for them is his already.

    public bool HasFallen(string? foeKey) => GoesOn && IsObjectConsumed(foeKey);

    /// <summary>Whether the hero has got all that there is for that foe, even if it comes back.</summary>
    public bool HasPaid(string? foeKey) => HasFallen(foeKey) || HasFallen(foeKey + Paid);

    /// <param name="comesBack">If the run is continued, the foe is there again, but pays nothing.</param>
    public void MarkFallen(string foeKey, bool comesBack)
    {
        if (GoesOn && foeKey.Length > 0)
            MarkObjectConsumed(comesBack ? foeKey + Paid : foeKey, persistImmediately: false);
    }

    // Items that were dropped and not picked up.

    /// <summary>
    /// Notes the items that lie there now, but not those of an enemy who comes back and drops them again.
    /// </summary>
    public void KeepItems()
    {
        if (!GoesOn || Record is not { } record)
            return;
        record.lyingItems.Clear();
        foreach (ItemEntity item in room.SpawnedTrackedItems)
            if (
                item is { thisItemData: { } kind, ReturnsByItself: false }
                && (record.isCleared || item.FoeKey is not { } foe || HasPaid(foe))
            )
                record.lyingItems.Add(
                    new()
                    {
                        itemId = kind.itemID,
                        objectKey = item.LootObjectKey,
                        x = item.Object.Position.X - Corner.X,
                        y = item.Object.Position.Y - Corner.Y,
                    }
                );
    }

    public void LayItems()
    {
        if (!GoesOn || Record is not { lyingItems.Count: > 0 } record)
            return;
        foreach (LyingItemSave kept in record.lyingItems.ToArray())
            if (DataManager.Instance.ItemDB.GetItemByID(kept.itemId) is { } item)
                ItemEntity.Drop(item, room, new(Corner.X + kept.x, Corner.Y + kept.y, 0), kept.objectKey);
    }

    // Blessings that were drawn and must stay the same.

    public bool TryGetCommittedChestBlessItemId(string? objectKey, out int blessItemId)
    {
        blessItemId = Has(objectKey, out RoomMinimalSave? record) ? ChestsOf(record).Get(objectKey) : 0;
        return blessItemId > 0;
    }

    public void SetCommittedChestBlessItemId(string? objectKey, int blessItemId, bool persistImmediately)
    {
        if (Has(objectKey, out RoomMinimalSave? record) && ChestsOf(record).Set(objectKey, blessItemId))
            Keep(persistImmediately);
    }

    public void ClearCommittedChestBlessItemId(string? objectKey, bool persistImmediately)
    {
        if (Has(objectKey, out RoomMinimalSave? record) && ChestsOf(record).Clear(objectKey))
            Keep(persistImmediately);
    }

    /// <summary>Whether a chest or a merchant there still owes the hero that blessing.</summary>
    public bool OwesBlessing(int itemId) =>
        Record is { } record
        && (
            record.chestBlessCommitItemIds.Contains(itemId)
            || record.zerizShops.Exists(shop =>
                shop.blessings.Index().Any(one => one.Item?.itemId == itemId && shop.sold.ElementAtOrDefault(one.Index))
            )
        );

    public bool TryGetCommittedAltarBlessItemId(string? objectKey, out int blessItemId)
    {
        blessItemId = Has(objectKey, out RoomMinimalSave? record) ? AltarsOf(record).Get(objectKey) : 0;
        return blessItemId > 0;
    }

    public void SetCommittedAltarBlessItemId(string? objectKey, int blessItemId, bool persistImmediately)
    {
        if (Has(objectKey, out RoomMinimalSave? record) && AltarsOf(record).Set(objectKey, blessItemId))
            Keep(persistImmediately);
    }

    // Whole offers of altars, with everything that was drawn for them. Callers get the object of the save, not a copy.

    public bool TryGetCommittedAltarBlessOffer(string? objectKey, [NotNullWhen(true)] out AltarBlessOfferSave? offer)
    {
        offer = Has(objectKey, out RoomMinimalSave? record)
            ? record.altarBlessOffers.Find(known => known.objectKey == objectKey)
            : null;
        return offer is not null;
    }

    /// <summary>
    /// The key by which the save knows an altar's offer. A room that has drawn its one altar keeps the first key, since
    /// a newer plan of the room may have moved the altar.
    /// </summary>
    public string KeyOfAltar(string objectKey) =>
        Record is { altarSpawned: true, altarBlessOffers: [{ objectKey: { } first }, ..] } ? first : objectKey;

    public void SetCommittedAltarBlessOffer(
        string? objectKey,
        BlessSaveData? blessing,
        bool fromPendingUnlockPool,
        bool persistImmediately
    )
    {
        if (!Has(objectKey, out RoomMinimalSave? record) || blessing is not { itemId: >= 1 })
            return;
        BlessSaveData own = BlessSaveDataUtility.Clone(blessing);
        if (own.sourceOfferKey.Length == 0)
            own.sourceOfferKey = objectKey;
        if (!TryGetCommittedAltarBlessOffer(objectKey, out AltarBlessOfferSave? offer))
        {
            offer = new() { objectKey = objectKey };
            record.altarBlessOffers.Add(offer);
        }
        offer.blessing = own;
        offer.stateVersion = AltarBlessOfferSave.CurrentStateVersion;
        offer.resolved = false;
        offer.fromPendingUnlockPool = fromPendingUnlockPool;
        SetCommittedAltarBlessItemId(objectKey, own.itemId, persistImmediately: false);
        Keep(persistImmediately, atOnce: true);
    }

    /// <summary>Taken or declined.</summary>
    public void MarkCommittedAltarBlessOfferResolved(string? objectKey, bool persistImmediately)
    {
        if (!Has(objectKey, out RoomMinimalSave? record))
            return;
        if (!TryGetCommittedAltarBlessOffer(objectKey, out AltarBlessOfferSave? offer))
        {
            offer = new() { objectKey = objectKey };
            record.altarBlessOffers.Add(offer);
            if (TryGetCommittedAltarBlessItemId(objectKey, out int itemId))
                offer.blessing = new() { itemId = itemId, sourceOfferKey = objectKey };
        }
        if (offer.resolved)
            return;
        offer.resolved = true;
        Keep(persistImmediately, atOnce: true);
    }

    public IReadOnlyList<ZerizShopStockSave> ZerizShops => Record?.zerizShops ?? [];

    public bool TryGetZerizShopStock(string? objectKey, [NotNullWhen(true)] out ZerizShopStockSave? stock)
    {
        stock = Has(objectKey, out RoomMinimalSave? record)
            ? record.zerizShops.Find(known => known.objectKey == objectKey)
            : null;
        return stock is not null;
    }

    public void SaveZerizShopStock(ZerizShopStockSave? stock, bool persistImmediately)
    {
        if (stock is null || !Has(stock.objectKey, out RoomMinimalSave? record))
            return;
        record.zerizShops.Replace(known => known.objectKey == stock.objectKey, stock);
        Keep(persistImmediately);
    }

    /// <summary>
    /// Notes whether the room has an altar. The first call decides; later ones only return its answer.
    /// </summary>
    public bool CommitAltar(bool isRolled)
    {
        if (Record is not { } record)
            return isRolled;
        if (record.altarSpawnCommitted)
            return record.altarSpawned;
        record.altarSpawnCommitted = true;
        record.altarSpawned = isRolled;
        Keep(persistImmediately: false);
        return isRolled;
    }

    static CommittedIds ChestsOf(RoomMinimalSave record) =>
        new(record.chestBlessCommitObjectKeys, record.chestBlessCommitItemIds);

    static CommittedIds AltarsOf(RoomMinimalSave record) =>
        new(record.altarBlessCommitObjectKeys, record.altarBlessCommitItemIds);

    bool Has([NotNullWhen(true)] string? objectKey, [NotNullWhen(true)] out RoomMinimalSave? record)
    {
        record = null;
        if (string.IsNullOrEmpty(objectKey))
            return false;
        record = Record;
        return record is not null;
    }

    /// <param name="atOnce">Saves now instead of waiting for other changes.</param>
    static void Keep(bool persistImmediately, bool atOnce = false)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (persistImmediately)
        {
            save.CapturePersistedActiveRunSnapshotPublic();
            save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, atOnce);
        }
        else
            StageManager.Instance.MarkProgressRoomLayoutDirty();
    }

    /// <summary>
    /// The keys of things and the ids of their blessings: the save has them in two lists, index by index.
    /// </summary>
    readonly struct CommittedIds(List<string> keys, List<int> ids)
    {
        /// <summary>0 for none.</summary>
        public int Get(string key) => keys.IndexOf(key) is >= 0 and var at && at < ids.Count ? ids[at] : 0;

        /// <summary>False when nothing has changed.</summary>
        public bool Set(string key, int id)
        {
            if (id < 1)
                return false;
            // Lists of different lengths would give this id to another key.
            while (ids.Count < keys.Count)
                ids.Add(0);
            ids.RemoveRange(keys.Count, ids.Count - keys.Count);
            int at = keys.IndexOf(key);
            if (at < 0)
            {
                keys.Add(key);
                ids.Add(id);
                return true;
            }
            bool isNew = ids[at] != id;
            ids[at] = id;
            return isNew;
        }

        public bool Clear(string key)
        {
            int before = keys.Count;
            for (int i = keys.Count - 1; i >= 0; i--)
            {
                if (keys[i] != key)
                    continue;
                keys.RemoveAt(i);
                if (i < ids.Count)
                    ids.RemoveAt(i);
            }
            return keys.Count < before;
        }
    }
}
