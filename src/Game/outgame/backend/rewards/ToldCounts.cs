using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// Writes the counts that the server has told into the save: first all counts, then the marks that keep older answers
/// from replacing them. Only then is the rest of the game told.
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
            // The points of a pass aren't kept in the account's counts, but in the pass.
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
            UserCurrencyManager.Instance.Currencies.TakeExact(_balances);
        if (applied != Domain.None)
            Tell(applied);
        return new(applied, missing);
    }

    /// <summary>
    /// False if the answer doesn't tell the count, or if a change of it has been sent and not answered: then nobody
    /// knows whether the count already includes that change.
    /// </summary>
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
        // The purse writes these itself, with their marks.
        if (place == ItemPlace.Wallet)
        {
            _balances[name] = count;
            return;
        }
        _barriers.Add(barrier);
        if (KeyKind.Of(item) is { } key)
        {
            key.Count(Save.Server) = UntoldChanges.AddTo(count, name);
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
