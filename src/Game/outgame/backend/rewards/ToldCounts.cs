using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// Writes the counts that the server has told into the save. Only when all are written, the rest of the game is told.
/// </summary>
sealed class ToldCounts
{
    readonly HashSet<string> _unanswered = UntoldChanges.Unanswered;
    readonly HashSet<ItemIDType> _changed = [];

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
        // The purse tells of its own things.
        if (counted.Place is not (ItemPlace.Wallet or ItemPlace.Keys))
            _changed.Add(counted.Item);
        if (counted.Place != ItemPlace.Bag)
        {
            // An answer may tell the same thing twice, and the later count is newer. Only what lies in the bag may have
            // no line there.
            new ToldBalances().Take(AccountItems.Of(counted.Item)!, count);
            return;
        }
        PersistentItemManager.Instance.KeepExact(Save, counted.Item, count);
        MarkExact(counted.Barrier);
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
