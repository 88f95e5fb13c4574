using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// Writes the counts that the server has told. First come all counts, then the barriers that keep older answers from
/// changing them, and last the game hears of it.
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
        Domain applied = Domain.None,
            missing = Domain.None;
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
        if (!reward.HasFinalCount || reward.Counted is not { } counted || _unanswered.Contains(counted.Name))
            return false;
        Write(counted, reward.FinalCount);
        return true;
    }

    void Write(CountedReward counted, int count)
    {
        (ItemIDType item, ItemPlace place, string name, string barrier) = counted;
        // The purse writes its own barriers.
        if (place == ItemPlace.Wallet)
        {
            _balances[name] = count;
            return;
        }
        _barriers.Add(barrier);
        if (place == ItemPlace.Keys)
        {
            KeyPurse.Write(name, UntoldChanges.AddTo(count, name));
            return;
        }
        _changed.Add(item);
        if (place == ItemPlace.Collection)
            AccountItems.TrySetCount(Save.Server, item, UntoldChanges.AddTo(count, name));
        else
            PersistentItemManager.Instance.KeepExact(Save, item, count);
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
