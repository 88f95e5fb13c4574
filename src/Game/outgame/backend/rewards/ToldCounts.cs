using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// Writes rewards as the server has told them. First all counts, then that nothing older may change them, and last
/// everybody hears of it.
/// </summary>
sealed class ToldCounts
{
    readonly HashSet<string> _unanswered = UntoldChanges.Unanswered;
    readonly Dictionary<string, long> _balances = [];
    readonly HashSet<ItemIDType> _changed = [];
    readonly List<string> _barriers = [];

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public Result Write(IReadOnlyList<Entry> rewards)
    {
        (Domain applied, Domain missing) = (Domain.None, Domain.None);
        foreach (Entry reward in rewards)
        {
            // Only the pass knows how many points it has.
            if (string.IsNullOrWhiteSpace(reward.ItemId) || AccountItems.ItemOf(reward.ItemId) == ItemIDType.PassExp)
                continue;
            if (TryWrite(reward))
                applied |= reward.Domain;
            else
                missing |= reward.Domain;
        }
        foreach (string barrier in _barriers)
            MarkExact(barrier);
        if (_balances.Count > 0)
            UserCurrencyManager.Instance.ApplyBalancesSnapshotFromServer(_balances);
        if (applied != Domain.None)
            Tell(applied);
        return new(applied, missing);
    }

    bool TryWrite(Entry reward)
    {
        if (
            reward is not { HasFinalCount: true, Name: { } name, Barrier: { } barrier }
            || _unanswered.Contains(name)
            || !TryWrite(reward, name)
        )
            return false;
        // The purse sees to its own.
        if (reward.Place != "wallet")
            _barriers.Add(barrier);
        return true;
    }

    bool TryWrite(Entry reward, string name)
    {
        switch (reward.Place)
        {
            case "wallet":
                _balances[name] = reward.FinalCount;
                return true;
            case "walletkey":
                KeyPurse.Write(Save.Server, name, UntoldChanges.AddTo(reward.FinalCount, name));
                return true;
            case "persistent" when AccountItems.ItemOf(name) is { } collected:
                _changed.Add(collected);
                return AccountItems.TrySetCount(Save.Server, collected, UntoldChanges.AddTo(reward.FinalCount, name));
            default:
                if (reward.BagItem is not { } item)
                    return false;
                _changed.Add(item);
                PersistentItemManager.Instance.KeepExact(Save, item, reward.FinalCount);
                return true;
        }
    }

    void Tell(Domain applied)
    {
        ItemManager items = ItemManager.Instance;
        foreach (ItemIDType item in _changed)
            items.NotifyItemCountChanged(item, items.GetItemCount(item));
        if ((applied & ~Domain.Wallet) != Domain.None)
            Save.MarkPendingCollectionInventoryPin();
        if (applied.HasFlag(Domain.Character))
            AchievementManager.Instance.RefreshFromSaveCache(emitEvents: true);
        UserCurrencyManager.Instance.RefreshCurrencyUI();
        Save.SaveAccountSoon();
    }
}
