using Engine;
using OutGame.Auth;

namespace OutGame.IAP;

/// <summary>
/// Shows what was bought. It may be paid or given long after the player has left the shop, and is told only once.
/// Several orders may be given at the same time, and each is read on its own.
/// </summary>
static class PurchaseRewards
{
    /// <summary>
    /// Whether the player would see it now, also over the shop. The title has no popups, what he is already reading
    /// must not go for it, and a lesson lets him press only what it points at.
    /// </summary>
    static bool IsSeenNow =>
        PopupCanvasManager.InstanceOrNone is { IsActive: true, rewards.IsWithPlayer: false }
        && !TutorialManager.Instance.IsRunningSequence
        && Lull.IsPlayerFree;

    public static async Task Show(List<RewardPopup.RewardItemData> rewards)
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        while (!IsSeenNow)
        {
            await Task.Yield();
            AccountScopedCacheCoordinator.ThrowIfLeft(account);
        }
        PopupCanvasManager.Instance.OpenRewardPopup(rewards);
    }

    /// <summary>Lists what was bought. Each piece of equipment is listed on its own, even two of a kind.</summary>
    /// <param name="isFirst">The first pack of that size gives more star gems.</param>
    public static List<RewardPopup.RewardItemData> List(
        string product,
        bool isFirst,
        IReadOnlyList<IapAppliedEquipmentReward> pieces
    )
    {
        List<RewardPopup.RewardItemData> rewards = RewardGrantDictionaryMapper.ToMergedRewardPopupList(
            Of(product, isFirst)
        );
        foreach (IapAppliedEquipmentReward piece in pieces)
            if (DataManager.Instance.ItemDB.GetItemByID(piece.itemId) is EquipmentItem)
                rewards.Add(new((ItemIDType)piece.itemId, 1));
            else
                Log.Warning($"[store] there is no piece of equipment {piece.itemId}");
        return rewards;
    }

    static Dictionary<string, int> Of(string product, bool isFirst)
    {
        if (FixedProducts.Find(product) is { } pack)
            return new()
            {
                [$"{pack.Item}"] = isFirst && pack.HasBonus ? pack.Count * FixedProducts.FirstPackTimes : pack.Count,
            };
        var rewards = new Dictionary<string, int>(StringComparer.OrdinalIgnoreCase);
        foreach (PackageReward reward in IAPManager.Instance.Catalog.Find(product)?.Rewards ?? [])
            rewards[reward.Type] = rewards.GetValueOrDefault(reward.Type) + reward.Amount;
        return rewards;
    }
}
