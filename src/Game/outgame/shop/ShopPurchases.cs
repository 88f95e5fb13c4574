using Engine;
using OutGame.Auth;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>Buys things for star gems. The server knows the price, and what there is afterwards.</summary>
public sealed class ShopPurchases(UserCurrencyManager purse)
{
    /// <summary>By which <see cref="Payments"/> knows it.</summary>
    public static string WishOf(string itemType, int quantity) => $"buy:{itemType}:{quantity}";

    /// <summary>False when nothing was bought, or nobody knows: the next try of the same then pays once all the same.</summary>
    /// <param name="itemType">"StoneShard".</param>
    public async Task<bool> Buy(string itemType, int quantity)
    {
        if (itemType != nameof(ItemIDType.PickupCatalystStone)) return await BuyNow(itemType, quantity) is not null;
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        GachaManager.PickupCatalystConfidence.BeginMutation();
        List<Entry>? bought;
        try { bought = await BuyNow(itemType, quantity); }
        finally { GachaManager.PickupCatalystConfidence.EndMutation(); }
        if (bought is [{ HasFinalCount: true } stones]) GachaManager.PickupCatalystConfidence.RecordServerExact(stones.FinalCount, account);
        return bought is not null;
    }

    /// <summary>Null when nothing was bought; otherwise what came, if its counts are those of now.</summary>
    async Task<List<Entry>?> BuyNow(string itemType, int quantity)
    {
        ReadTicket asked = CaptureReadTicket();
        ServerAnswer<WalletBuyShopItemResponse> said = await BackendClient.Pay(new WalletBuyShopItemRequest { itemType = itemType, quantity = quantity }, BackendClients.Wallet.BuyShopItemSecureAsync, showLoading: true,
            WishOf(itemType, quantity), PurseCalls.KeyOf($"buyShopItem:{itemType}:{quantity}"));
        if (said.Granted is not { } answer) return null;
        List<Entry> news = [];
        // It is paid. Whatever fails from here on, nobody may pay for it again.
        try
        {
            List<Entry> rewards = [.. (answer.inventoryRewards ?? []).Select(static reward => new Entry(reward.itemId, reward.count, reward.channel, reward.finalCount > 0 ? reward.finalCount : -1))];
            await purse.Currencies.Take(new() { ok = true, entries = answer.entries, idempotent = answer.idempotent }, asked);
            bool isNews = !answer.idempotent && !IsOvertaken(rewards, asked);
            if (isNews)
                foreach (Entry untold in rewards.Where(static reward => !reward.HasFinalCount)) Add(untold);
            await RequestRefresh(ApplyConfirmed(rewards, isNews).Missing);
            if (isNews) news = rewards;
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Error($"[wallet] {quantity} {itemType} were bought and could not be shown", problem);
            RecoverAuthority(Domain.Wallet | Domain.Inventory);
        }
        return IsCurrentAccount(asked) ? news : null;
    }

    /// <summary>Seen at once; how many there are really is asked for.</summary>
    static void Add(Entry bought)
    {
        if (AccountItems.ItemOf(bought.ItemId) is { } item && bought.Place == "inventory") ItemManager.InstanceOrNone?.AddItem(item, bought.Count);
    }
}
