using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>Writes one list of rewards: first all counts, then that nothing older may change them, and last everybody hears of it.</summary>
sealed class ConfirmedRewards(SaveLoadDataManager save)
{
    readonly Dictionary<string, long> _balances = [];
    readonly List<string> _barriers = [];
    readonly List<ItemIDType> _changed = [];
    Domain _applied, _missing;

    public Result Write(IReadOnlyList<Entry> rewards)
    {
        foreach (Entry reward in rewards)
        {
            if (string.IsNullOrWhiteSpace(reward.ItemId)) continue;
            if (reward.HasFinalCount && reward.Barrier is { } barrier && TryWrite(reward))
            {
                _barriers.Add(barrier);
                _applied |= reward.Domain;
            }
            else _missing |= reward.Domain;
        }
        foreach (string barrier in _barriers) MarkExact(barrier);
        if (_balances.Count > 0) UserCurrencyManager.Instance?.ApplyBalancesSnapshotFromServer(_balances);
        if (_applied != Domain.None) Tell();
        return new(_applied, _missing);
    }

    bool TryWrite(Entry reward)
    {
        switch (reward.Place)
        {
            // Asked for again once it is answered.
            case "wallet" when UntoldChanges.Unanswered.Contains(RewardNames.CurrencyOf(reward.ItemId) ?? ""): return false;
            case "wallet" when RewardNames.CurrencyOf(reward.ItemId) is { } currency:
                _balances[currency] = reward.FinalCount;
                return true;
            case "walletkey" when RewardNames.KeyOf(reward.ItemId) is { } key:
                KeyPurse.Write(save.Server, key, UntoldChanges.AddTo(reward.FinalCount, key));
                return true;
            case "persistent" when RewardNames.CollectedOf(reward.ItemId) is { } field && ItemNames.Find(field) is { } collected:
                _changed.Add(collected);
                return AccountCounts.TrySet(save.Server, collected, UntoldChanges.AddTo(reward.FinalCount, field));
            default:
                if (reward.BagItem is not { } item || PersistentItemManager.InstanceOrNone is not { } bag) return false;
                _changed.Add(item);
                bag.KeepExact(save, item, reward.FinalCount);
                return true;
        }
    }

    void Tell()
    {
        ItemManager? items = ItemManager.InstanceOrNone;
        foreach (ItemIDType item in _changed.Distinct()) items?.NotifyItemCountChanged(item, items.GetItemCount(item));
        if ((_applied & ~Domain.Wallet) != Domain.None) save.MarkPendingCollectionInventoryPin();
        if (_applied.HasFlag(Domain.Character)) AchievementManager.InstanceOrNone?.RefreshFromSaveCache(emitEvents: true);
        UserCurrencyManager.InstanceOrNone?.RefreshCurrencyUI();
        save.SaveAccountSoon();
    }
}
