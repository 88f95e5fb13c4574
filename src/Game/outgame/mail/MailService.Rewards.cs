using static OutGame.Backend.RewardSettlement;

public static partial class MailService
{
    /// <summary>
    /// Adds what lies in the bag of a run. What the server counts it has added already, and its reads bring it.
    /// </summary>
    /// <param name="mailId">Changes nothing: all letters pay alike.</param>
    /// <returns>False when something of it is unknown. The rest is added all the same.</returns>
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

    /// <summary>Whether something of it will lie among the player's things.</summary>
    public static bool HasCollectionInventoryReward(IEnumerable<MailAttachment?> attachments) =>
        attachments.Any(static gift => gift is { amount: > 0 } && ShouldMarkCollectionInventoryPinForReward(gift.type));

    /// <summary>Tells that there is something new among the player's things.</summary>
    internal static void MarkCollection() => SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();

    static void SettleDirectClaimRewards(MailClaimResponse answer, ReadTicket asked)
    {
        List<Entry> paid = From(answer.rewards);
        // A repeated answer is old: it says what to ask for, and not how much there is.
        if (answer.idempotent || paid.Count > 0)
            ApplyConfirmed(paid, freshGrant: !answer.idempotent && !IsOvertaken(paid, asked));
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
