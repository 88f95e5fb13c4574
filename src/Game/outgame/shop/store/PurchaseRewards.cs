using Engine;
using OutGame.Auth;

namespace OutGame.IAP;

/// <summary>Shows what was bought, and reads what the server has changed by it.</summary>
static class PurchaseRewards
{
    /// <param name="isFirst">The first pack of that size gives more star gems.</param>
    public static async Task Show(string product, bool isFirst, IReadOnlyList<IapAppliedEquipmentReward> pieces)
    {
        List<RewardPopup.RewardItemData> rewards = List(product, isFirst, pieces);
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        // An order from an earlier run of the game may be given while the title is shown, which has no popups.
        while (PopupCanvasManager.InstanceOrNone is not { IsActive: true })
        {
            await Task.Yield();
            AccountScopedCacheCoordinator.ThrowIfLeft(account);
        }
        PopupCanvasManager.Instance.OpenRewardPopup(rewards);
    }

    /// <summary>Lists what was bought. Each piece of equipment is listed on its own, even two of a kind.</summary>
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

    /// <summary>Reads all that the purchase may have changed. A part that fails leaves the others.</summary>
    public static async Task ReadAfter(string product, bool isGemPack, bool hasEquipment)
    {
        if (!isGemPack)
            await Try(static () => KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true));
        // Fragments of heroes lie in the inventory, too.
        await Try(static () => PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true));
        if (isGemPack)
            return;
        if (hasEquipment)
            await Try(SummonCalls.ReadEquipment);
        await Try(static () => UserCurrencyManager.Instance.Keys.Read());
        if (product == IAPManager.Product_FashionTicket_12 || IAPManager.Instance.TryGetPackage(product, out _))
            SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();

        async Task Try(Func<Task> read)
        {
            try
            {
                await read();
            }
            catch (Exception problem) when (problem is not OperationCanceledException)
            {
                Log.Warning(
                    $"[store] not all could be read after buying {product}: {problem.GetType().Name} {problem.Message}"
                );
            }
        }
    }

    static Dictionary<string, int> Of(string product, bool isFirst)
    {
        if (IAPManager.TryGetFixedStarGemAmount(product) is { } gems)
            return new() { ["StarGem"] = isFirst ? gems * FixedProducts.FirstPackTimes : gems };
        if (IAPManager.TryGetFixedFashionTicketAmount(product, out int tickets))
            return new() { ["SkinTicket"] = tickets };
        var rewards = new Dictionary<string, int>(StringComparer.OrdinalIgnoreCase);
        foreach (PackageReward reward in IAPManager.Instance.Catalog.Find(product)?.Rewards ?? [])
            rewards[reward.Type] = rewards.GetValueOrDefault(reward.Type) + reward.Amount;
        return rewards;
    }
}
