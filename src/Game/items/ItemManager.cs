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

    /// <summary>Turns fragments into boxes.</summary>
    public Task<bool> RequestConvertEquipmentFragmentsAsync(ItemIDType fragmentItemId, int fragmentQuantity) =>
        Fragments.Convert(fragmentItemId, fragmentQuantity, "collection_equipment_fragment_convert");
}
