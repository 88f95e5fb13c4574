using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Gives a player what he finds or wins, to his run or to his account, wherever it belongs. He has it at once, even
/// while the server can't be reached.
/// </summary>
public sealed class FoundThings
{
    /// <summary>The keys of the gifts of this session.</summary>
    readonly HashSet<string> _given = [];

    /// <summary>
    /// As <see cref="Give"/>, but also for gold, keys and pickaxes of the run. Keys to modes come only from the server.
    /// </summary>
    public Task<bool> Grant(ItemIDType item, int amount, string reason, string? name)
    {
        if (amount == 0)
            return Task.FromResult(true);
        switch (item)
        {
            case ItemIDType.GoldCoin or ItemIDType.SilverCoin:
                ItemManager.Instance.AddGold(amount);
                break;
            case ItemIDType.Key:
                ItemManager.Instance.AddKeys(amount);
                break;
            case ItemIDType.PickAxe:
                ItemManager.Instance.AddPickaxes(amount);
                break;
            case var _ when AccountItems.Of(item) is { Place: ItemPlace.Keys } key:
                return UserCurrencyManager.Instance.Keys.Add(key.Name, amount, reason, showLoading: false, name);
            default:
                return Task.FromResult(Give(item, amount, reason, name));
        }
        return Task.FromResult(true);
    }

    /// <param name="name">
    /// Identifies this gift, so that giving it again changes nothing. Without a name each call counts.
    /// </param>
    public bool Give(ItemIDType item, int amount, string reason, string? name)
    {
        bool isGiven = amount > 0 && Once(name, key => Add(AccountItems.Of(item), amount, reason, key));
        if (!isGiven)
            Log.Warning($"[RewardGrant] Failed to grant {item} x{amount} for {reason}.");
        else if (EquipmentFragments.IsFragment(item))
            ItemManager.Instance.Fragments.ConvertAll().Watch("making boxes of fragments");
        return isGiven;
    }

    /// <summary>Makes a change once. Also true when it was made before.</summary>
    /// <param name="change">Gets the change's key for the server. False when it can't be made.</param>
    public bool Once(string? name, Func<string, bool> change)
    {
        string key = ItemCalls.KeyOf(name);
        if (string.IsNullOrWhiteSpace(name))
            return change(key);
        // Marked before the change, since listeners of the change may ask for the same gift again. The gift may also
        // have been given before a restart; then the queue still holds it.
        if (
            !_given.Add(key)
            || DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Uid).Any(told => told.idempotencyKey == key)
        )
            return true;
        if (change(key))
            return true;
        _given.Remove(key);
        return false;
    }

    /// <summary>False for an item that doesn't belong to the account.</summary>
    static bool Add(AccountItem? known, int amount, string reason, string key) =>
        known switch
        {
            { Place: ItemPlace.Wallet } => UserCurrencyManager.Instance.TryModifyCurrencyLocalFirst(
                known.Name,
                amount,
                reason,
                key
            ),
            { Place: ItemPlace.Collection } => CollectedGoods.TryChangeAtOnce(known.Name, amount, reason, key),
            { Place: ItemPlace.Bag or ItemPlace.Heroes } => PersistentItemManager.Instance.GrantItemLocalFirst(
                known.Name,
                amount,
                reason,
                key
            ),
            _ => false,
        };
}
