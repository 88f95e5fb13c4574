using static OutGame.Backend.RewardSettlement;

public static partial class MailService
{
    /// <summary>
    /// Adds the gifts that only exist within a run, such as gold. All others are already counted by the server, and
    /// come with the next reading.
    /// </summary>
    /// <param name="mailId">Not used.</param>
    /// <returns>False if one of the gifts is unknown. The others are added all the same.</returns>
    public static Task<bool> ApplyRewardsAsync(Dictionary<string, int> rewards, string mailId)
    {
        bool isDone = true,
            isCollected = false;
        foreach ((string type, int amount) in rewards)
        {
            if (amount == 0)
                continue;
            isCollected |= amount > 0 && ShouldMarkCollectionInventoryPinForReward(type);
            isDone &= TryApply(type, amount);
        }
        if (isCollected)
            MarkCollection();
        return Task.FromResult(isDone);
    }

    /// <summary>Whether one of these gifts will appear in the player's collection.</summary>
    public static bool HasCollectionInventoryReward(IEnumerable<MailAttachment?> attachments) =>
        attachments.Any(static gift => gift is { amount: > 0 } && ShouldMarkCollectionInventoryPinForReward(gift.type));

    /// <summary>Shows a mark on the collection, because something new is in it.</summary>
    internal static void MarkCollection() => SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();

    static void SettleDirectClaimRewards(MailClaimResponse answer, ReadTicket asked)
    {
        List<Entry> paid = From(answer.rewards);
        // The counts in a repeated answer are old. It only tells which ones to read.
        if (answer.idempotent || paid.Count > 0)
            TakeOver(paid, asked, answer.idempotent);
    }

    static bool TryApply(string type, int amount)
    {
        string canonical = ToCanonicalRewardType(type);
        if (IsServerManagedRewardCanonical(canonical))
            return true;
        ItemManager purse = ItemManager.Instance;
        switch (canonical)
        {
            case Gold:
                purse.AddGold(amount);
                break;
            case Key:
                purse.AddKeys(amount);
                break;
            case Pickaxe:
                purse.AddPickaxes(amount);
                break;
            default:
                return false;
        }
        return true;
    }

    static bool ShouldMarkCollectionInventoryPinForReward(string type)
    {
        string canonical = ToCanonicalRewardType(type);
        bool isSatiety =
            canonical == Satiety
            || CommonRewardDescriptor.TryParse(canonical, out CommonRewardDescriptor common)
                && common.Route == CommonRewardStorageRoute.WalletSatiety;
        return !isSatiety && IsServerManagedRewardCanonical(canonical);
    }
}
