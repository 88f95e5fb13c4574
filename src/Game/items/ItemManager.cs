using Engine;

/// <summary>
/// Asked for whatever the player has, and how much of it. What the hero carries ends with the run; what belongs to the
/// account is counted by the server.
/// </summary>
public partial class ItemManager : Singleton<ItemManager>
{
    public ItemManager() => Fragments = new(this);

    public EquipmentFragments Fragments { get; }

    /// <summary>
    /// A name that stands for nothing means star gems: whoever was promised something gets something.
    /// </summary>
    public static ItemIDType CanonicalToItemIDType(string? canonical) =>
        AccountItems.ItemOf(canonical) ?? ItemIDType.StarGem;

    /// <summary>To the run or to the account, wherever it belongs. False when it can't be given.</summary>
    /// <param name="idempotencyKey">Names this gift, so that it is given once.</param>
    public static Task<bool> GrantRewardAsync(ItemIDType itemType, int amount, string reason, string? idempotencyKey) =>
        Game.Own<FoundThings>().Grant(itemType, amount, reason, idempotencyKey);

    public static Task<bool> GrantRewardAsync(
        RewardPopup.RewardItemData reward,
        string reason,
        string? idempotencyKey
    ) => GrantRewardAsync(reward.itemType, reward.amount, reason, idempotencyKey);

    /// <summary>
    /// What was collected is spent or thrown away; the server decides first, but for coins of events.
    /// </summary>
    /// <param name="field">As the save names it.</param>
    /// <param name="idempotencyKey">Names this change, so that it is made once.</param>
    public async Task<bool> RequestAdjustPersistentCurrencyAsync(
        string field,
        int delta,
        string reason,
        string? idempotencyKey
    )
    {
        if (field == CollectedGoods.FieldOf(ItemIDType.EventCoin))
            return TryAdjustPersistentCurrencyLocalFirst(field, delta, reason, idempotencyKey);
        if (delta == 0)
            return false;
        if (AccountItems.Find(field, ItemPlace.Collection) is null)
        {
            Log.Warning($"[items] '{field}' can't be changed by {delta} for {reason}: it isn't collected");
            return false;
        }
        if (string.IsNullOrWhiteSpace(idempotencyKey))
        {
            Log.Error(
                $"[items] {field} can't be changed by {delta} for {reason}: asked again, it would be changed twice"
            );
            return false;
        }
        if (!await CollectedGoods.Change(field, delta, reason, idempotencyKey))
            return false;
        if (delta < 0)
            return true;
        SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();
        await Fragments.ConvertAll();
        return true;
    }

    /// <summary>
    /// As <see cref="RequestAdjustPersistentCurrencyAsync"/>, but at once; the server learns of it later.
    /// </summary>
    public bool TryAdjustPersistentCurrencyLocalFirst(string field, int delta, string reason, string? idempotencyKey) =>
        Game.Own<FoundThings>().Once(idempotencyKey, key => CollectedGoods.TryChangeAtOnce(field, delta, reason, key));

    /// <summary>Enough of them are a box.</summary>
    public Task<bool> RequestConvertEquipmentFragmentsAsync(ItemIDType fragmentItemId, int fragmentQuantity) =>
        Fragments.Convert(fragmentItemId, fragmentQuantity, "collection_equipment_fragment_convert");
}
