using Engine;
using OutGame.Backend;

/// <summary>
/// Brings exchanges that the server has made among what the player has. The cost stays set aside until a balance with the cost in
/// it is read, and the reward stays in sight until it is counted.
/// </summary>
public sealed class ExchangeSettlement
{
    static readonly TimeSpan _pause = TimeSpan.FromSeconds(5);

    readonly List<Accepted> _accepted = [];
    bool _isRunning;

    /// <summary>Those that are accepted meanwhile follow together.</summary>
    public async Task TakeOver(ShopExecuteExchangePayload exchange, QueueItem item)
    {
        _accepted.Add(new(item, StoreOf((ItemIDType)exchange.costItemIdType), StoreOf((ItemIDType)exchange.rewardItemIdType)));
        if (_isRunning) return;
        _isRunning = true;
        try
        {
            while (_accepted.Count > 0)
            {
                Accepted[] taken = [.. _accepted];
                if (!await TakeOver(taken)) await Task.Delay(_pause, Game.Current.Clock);
                else _accepted.RemoveRange(0, taken.Length);
                // Whoever has left has taken his exchanges along.
                _accepted.RemoveAll(static accepted => accepted.Item.uid != PurseCalls.Uid);
            }
        }
        finally { _isRunning = false; }
    }

    /// <summary>The server has refused, so what is known here may be wrong.</summary>
    public static async Task ReadAnew(ShopExecuteExchangePayload exchange)
    {
        (Store cost, Store reward) = (StoreOf((ItemIDType)exchange.costItemIdType), StoreOf((ItemIDType)exchange.rewardItemIdType));
        await Read(cost);
        if (reward != cost) await Read(reward);
    }

    /// <summary>False when the server could not be asked.</summary>
    static async Task<bool> Read(Store store) => store switch
    {
        Store.Purse => UserCurrencyManager.InstanceOrNone is { } purse && await purse.SyncBalancesAsync(silent: true),
        Store.Keys => UserCurrencyManager.InstanceOrNone is { } keys && await keys.RefreshKeysFromCloudAsync(showLoading: false),
        Store.Collection => await KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true),
        Store.Bag => PersistentItemManager.InstanceOrNone is { } bag && await bag.SyncInventoryAsync(forceRefresh: true),
        _ => true,
    };

    static async Task<bool> TakeOver(Accepted[] taken)
    {
        foreach (Store store in taken.Select(static accepted => accepted.Cost).Distinct())
        {
            if (!await Read(store)) return false;
            foreach (Accepted accepted in taken.Where(accepted => accepted.Cost == store))
                if (accepted.Reward == store) ExchangePendingOverlay.CompleteExchangePending(accepted.Item);
                else ExchangePendingOverlay.MarkAcknowledgedCostApplied(accepted.Item);
        }
        foreach (Store store in taken.Where(static accepted => accepted.Reward != accepted.Cost).Select(static accepted => accepted.Reward).Distinct())
        {
            if (!await Read(store)) return false;
            foreach (Accepted accepted in taken.Where(accepted => accepted.Reward == store)) ExchangePendingOverlay.CompleteExchangePending(accepted.Item);
        }
        return true;
    }

    static Store StoreOf(ItemIDType item) => item switch
    {
        0 => Store.Nowhere,
        ItemIDType.StarGem or ItemIDType.CrystalStone or ItemIDType.StarSeed or ItemIDType.Grindstone or ItemIDType.PhantasmStone => Store.Purse,
        ItemIDType.GoldenKey or ItemIDType.DimensionKey or ItemIDType.RootKey => Store.Keys,
        _ when CollectedGoods.FieldOf(item) is not null => Store.Collection,
        _ => Store.Bag,
    };

    /// <summary>Each is asked for by itself.</summary>
    enum Store
    {
        Nowhere,
        Purse,
        Keys,
        Collection,
        Bag,
    }

    readonly record struct Accepted(QueueItem Item, Store Cost, Store Reward);
}
