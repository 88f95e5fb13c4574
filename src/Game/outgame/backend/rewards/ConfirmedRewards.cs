/*
 * Applies the final counts of a server answer to the wallet, the save and the bag, and reports
 * which domains were written and which are still missing. Write sends each entry through TryWrite,
 * which picks the store by the entry's place, and then calls Tell if anything was applied. The
 * fields collect results and are never cleared, so use a new object for each list.
 */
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
        HashSet<string> unanswered = UntoldChanges.Unanswered;
        foreach (Entry reward in rewards)
        {
            if (string.IsNullOrWhiteSpace(reward.ItemId) || RewardNames.IsPassPoint(reward.ItemId)) continue;
            // An entry with no final count, name or barrier, or with an unanswered change to the
            // same name, counts as missing. A domain can end up in both results if only some of
            // its entries were written.
            if (reward.HasFinalCount && reward is { Name: { } name, Barrier: { } barrier } && !unanswered.Contains(name) && TryWrite(reward, name))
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

    bool TryWrite(Entry reward, string name)
    {
        switch (reward.Place)
        {
            case "wallet":
                // Only collected here and applied together in Write. If a name comes twice, the
                // last count wins.
                _balances[name] = reward.FinalCount;
                return true;
            case "walletkey":
                KeyPurse.Write(save.Server, name, UntoldChanges.AddTo(reward.FinalCount, name));
                return true;
            case "persistent" when AccountItems.ItemOf(name) is { } collected:
                _changed.Add(collected);
                return AccountItems.TrySetCount(save.Server, collected, UntoldChanges.AddTo(reward.FinalCount, name));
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
        // Wallet changes alone don't need the inventory pin.
        if ((_applied & ~Domain.Wallet) != Domain.None) save.MarkPendingCollectionInventoryPin();
        if (_applied.HasFlag(Domain.Character)) AchievementManager.InstanceOrNone?.RefreshFromSaveCache(emitEvents: true);
        UserCurrencyManager.InstanceOrNone?.RefreshCurrencyUI();
        save.SaveAccountSoon();
    }
}
