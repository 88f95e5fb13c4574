using Engine;
using OutGame.Backend;

/// <summary>What the account is given in play. It is there at once, also without a line, and the server learns of it once.</summary>
public sealed class AccountGains(EquipmentFragments fragments)
{
    readonly HashSet<(string Uid, string Key)> _given = [];

    /// <param name="name">Of this very gift: given again, it changes nothing. Left out, each call counts.</param>
    public bool Give(ItemIDType item, int amount, string reason, string? name)
    {
        bool isGiven = amount > 0 && Once(name, key => AccountItems.Of(item) switch
        {
            { Place: ItemPlace.Wallet } known => UserCurrencyManager.Instance?.TryModifyCurrencyLocalFirst(known.Name, amount, reason, key) == true,
            { Place: ItemPlace.Collection } known => CollectedGoods.TryChangeAtOnce(known.Name, amount, reason, key),
            { Place: ItemPlace.Bag or ItemPlace.Heroes } known => PersistentItemManager.Instance?.GrantItemLocalFirst(known.Name, amount, reason, key) == true,
            _ => false,
        });
        if (!isGiven) Log.Warning($"[RewardGrant] Failed to grant {item} x{amount} for {reason}.");
        else if (item is >= ItemIDType.EquipmentFragmentNormal and <= ItemIDType.EquipmentFragmentLegend) fragments.ConvertAll().Watch("making boxes of fragments");
        return isGiven;
    }

    /// <summary>True also when this was done before.</summary>
    /// <param name="change">Given the key under which the server shall know it; false when it can't be done.</param>
    public bool Once(string? name, Func<string, bool> change)
    {
        (string uid, string key) = (PurseCalls.Uid, GrantKey.Of(name));
        if (string.IsNullOrWhiteSpace(name)) return change(key);
        // Marked first, since those who are told of the change may ask for it again. It may also have been done before a restart.
        if (!_given.Add((uid, key)) || DurableOutboundQueue.SnapshotForUid(uid).Any(told => told.idempotencyKey == key)) return true;
        if (change(key)) return true;
        _given.Remove((uid, key));
        return false;
    }
}
