using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// What a player finds, wins or is given in play, to his run or to his account, wherever it belongs. It is there at
/// once, also without a line, and the server learns of it once.
/// </summary>
public sealed class FoundThings
{
    /// <summary>Those of this session that have names.</summary>
    readonly HashSet<string> _given = [];

    /// <summary>
    /// As <see cref="Give"/>, for what a hero carries loose too. Keys to modes are the server's to give.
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

    /// <param name="name">Of this very gift: given again, it changes nothing. Left out, each call counts.</param>
    public bool Give(ItemIDType item, int amount, string reason, string? name)
    {
        bool isGiven = amount > 0 && Once(name, key => AccountItems.Of(item) switch
                {
                    { Place: ItemPlace.Wallet } known => UserCurrencyManager.Instance.TryModifyCurrencyLocalFirst(
                        known.Name,
                        amount,
                        reason,
                        key
                    ),
                    { Place: ItemPlace.Collection } known => CollectedGoods.TryChangeAtOnce(
                        known.Name,
                        amount,
                        reason,
                        key
                    ),
                    { Place: ItemPlace.Bag or ItemPlace.Heroes } known =>
                        PersistentItemManager.Instance.GrantItemLocalFirst(known.Name, amount, reason, key),
                    _ => false,
                });
        if (!isGiven)
            Log.Warning($"[RewardGrant] Failed to grant {item} x{amount} for {reason}.");
        else if (EquipmentFragments.IsFragment(item))
            ItemManager.Instance.Fragments.ConvertAll().Watch("making boxes of fragments");
        return isGiven;
    }

    /// <summary>True also when this was done before.</summary>
    /// <param name="change">Given the key under which the server shall know it; false when it can't be done.</param>
    public bool Once(string? name, Func<string, bool> change)
    {
        string key = ItemCalls.KeyOf(name);
        if (string.IsNullOrWhiteSpace(name))
            return change(key);
        // Marked first, since those who are told of the change may ask for it again. It may also have been done before
        // a restart.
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
}
