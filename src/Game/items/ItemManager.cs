using Engine;

/// <summary>
/// Knows how many of each item the player has, and gives him more. What the hero carries is lost with the run; the
/// items of the account are counted by the server.
/// </summary>
public partial class ItemManager : Singleton<ItemManager>
{
    public ItemManager() => Fragments = new(this);

    public EquipmentFragments Fragments { get; }

    /// <summary>
    /// The item of that name. An unknown name counts as star gems, so that a promised reward is never nothing.
    /// </summary>
    public static ItemIDType CanonicalToItemIDType(string? canonical) =>
        AccountItems.ItemOf(canonical) ?? ItemIDType.StarGem;

    /// <summary>
    /// Gives an item to the run or to the account, wherever it belongs. False when that isn't possible.
    /// </summary>
    /// <param name="idempotencyKey">
    /// Identifies this gift, so that the account gets it only once. Gifts to the run are added with each call.
    /// </param>
    public static Task<bool> GrantRewardAsync(ItemIDType itemType, int amount, string reason, string? idempotencyKey) =>
        Game.Own<FoundThings>().Grant(itemType, amount, reason, idempotencyKey);

    public static Task<bool> GrantRewardAsync(
        RewardPopup.RewardItemData reward,
        string reason,
        string? idempotencyKey
    ) => GrantRewardAsync(reward.itemType, reward.amount, reason, idempotencyKey);

    /// <summary>Changes the count of a collected thing, once the server has agreed.</summary>
    /// <param name="field">The name of the field in the save.</param>
    /// <param name="idempotencyKey">Identifies this change, so that it is made only once.</param>
    public async Task<bool> RequestAdjustPersistentCurrencyAsync(
        string field,
        int delta,
        string reason,
        string? idempotencyKey
    )
    {
        if (AccountItems.Find(field, ItemPlace.Collection) is not { Item: var item })
        {
            Log.Warning($"[items] '{field}' can't be changed by {delta} for {reason}: it isn't collected");
            return false;
        }
        if (string.IsNullOrWhiteSpace(idempotencyKey) && item != ItemIDType.EventCoin)
        {
            Log.Error(
                $"[items] {field} can't be changed by {delta} for {reason}: asked again, it would be changed twice"
            );
            return false;
        }
        return await Game.Own<CollectedGoods>().Change(item, delta, reason, idempotencyKey);
    }

    /// <summary>
    /// As <see cref="RequestAdjustPersistentCurrencyAsync"/>, but at once; the server learns of it later.
    /// </summary>
    public bool TryAdjustPersistentCurrencyLocalFirst(string field, int delta, string reason, string? idempotencyKey) =>
        AccountItems.Find(field, ItemPlace.Collection) is { Item: var item }
        && Game.Own<FoundThings>()
            .Once(idempotencyKey, key => Game.Own<CollectedGoods>().TryChangeAtOnce(item, delta, reason, key));

    /// <summary>Turns fragments into boxes.</summary>
    public Task<bool> RequestConvertEquipmentFragmentsAsync(ItemIDType fragmentItemId, int fragmentQuantity) =>
        Fragments.Convert(fragmentItemId, fragmentQuantity, "collection_equipment_fragment_convert");
}
