using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;

/// <summary>
/// Buys things for star gems, from the shop or from any screen where the player has too few of something. He already
/// sees gems that the server hasn't counted yet, but can only pay with counted ones, so a purchase may have to wait for
/// them. The server sets the price and tells the new counts.
/// </summary>
static class GemPurchase
{
    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    /// <summary>Asks the player how many things he wants.</summary>
    public static void Ask(ItemIDType item, int preferredQuantity = 1) =>
        Ask(item, UserCurrencyManager.Rules.shop.First(good => good.item == item).gems, preferredQuantity);

    public static void Ask(ItemIDType item, int price, int preferredQuantity)
    {
        int gems = GetDisplayStarGem();
        if (gems < price && Unheard() == 0)
        {
            Hub.OpenShopWithCurrencyTab();
            return;
        }
        ItemDatabase items = DataManager.Instance.ItemDB;
        // Both are in the game's content.
        Item coin = items.GetItemByID((int)ItemIDType.StarGem)!,
            thing = items.GetItemByID((int)item)!;
        Popups
            .Get<ExchangeConfirmPopupUI>()
            .PrepareAndOpenDirectPurchase(
                coin,
                thing,
                price,
                gems,
                remainingPurchaseCount: int.MaxValue,
                quantity => Confirm(item, price, quantity),
                preferredQuantity,
                ShopGood.MostAtOnce,
                Unheard
            );

        int Unheard() =>
            Game.Own<Payments>().MostUnheard(quantity => WishFor($"{item}", quantity), ShopGood.MostAtOnce);
    }

    /// <summary>False when nothing was bought; then the question stays open.</summary>
    static async Task<bool> Confirm(ItemIDType item, int price, int quantity)
    {
        ExchangeConfirmPopupUI question = Popups.Get<ExchangeConfirmPopupUI>();
        // The wish is given up when the player closes the question or chooses another number.
        bool canPay = await new Price(ItemIDType.StarGem, price * quantity).CanBePaid(
            () => question is { IsAlive: true, IsOpen: true } && question.Quantity == quantity,
            leave: question.Close,
            isUnheard: Game.Own<Payments>().IsUnheard(WishFor($"{item}", quantity))
        );
        if (!canPay)
            return false;
        ServerAnswer<WalletBuyShopItemResponse> answer = await Pay($"{item}", quantity);
        if (answer.Granted is null)
        {
            // Without an answer it may have been paid. Another press finds out, and doesn't pay a second time.
            Refusals.TellUnpaid(answer.Refused);
            return false;
        }
        // It may have said that he has too few of them.
        Hub.messages.ForgetRefusal();
        Hub.rewards.Show(item, quantity);
        return true;
    }

    /// <summary>
    /// False when nothing was bought, or nobody knows. Buying the same again is safe: it is paid once.
    /// </summary>
    /// <param name="itemType">The name of an <see cref="ItemIDType"/>.</param>
    public static async Task<bool> Buy(string itemType, int quantity) =>
        (await Pay(itemType, quantity)).Granted is not null;

    static string WishFor(string itemType, int quantity) => $"buy:{itemType}:{quantity}";

    /// <summary>Buys at once, and takes over what has come.</summary>
    static async Task<ServerAnswer<WalletBuyShopItemResponse>> Pay(string itemType, int quantity)
    {
        // A board of prizes must not trust the number of these stones while some are being bought.
        bool isForBoards = itemType == nameof(ItemIDType.PickupCatalystStone);
        if (isForBoards)
            GachaManager.PickupCatalystConfidence.BeginMutation();
        ServerAnswer<WalletBuyShopItemResponse> answer;
        List<Entry> bought;
        try
        {
            answer = await BackendClient.Pay(
                new WalletBuyShopItemRequest { itemType = itemType, quantity = quantity },
                BackendClients.Wallet.BuyShopItemSecureAsync,
                showLoading: true,
                WishFor(itemType, quantity),
                PurseCalls.KeyOf($"buyShopItem:{itemType}:{quantity}")
            );
            bought = answer.Granted is { } granted ? await TakeOver(granted, answer.Asked) : [];
        }
        finally
        {
            if (isForBoards)
                GachaManager.PickupCatalystConfidence.EndMutation();
        }
        if (isForBoards && bought is [{ HasFinalCount: true } stones])
            GachaManager.PickupCatalystConfidence.RecordServerExact(
                stones.FinalCount,
                AccountScopedCacheCoordinator.CurrentGeneration
            );
        return answer;
    }

    /// <summary>
    /// Puts what was paid for into wallet and bag. Never fails, or it would look as if nothing was bought.
    /// </summary>
    /// <returns>What was bought; empty if its counts may be out of date.</returns>
    static async Task<List<Entry>> TakeOver(WalletBuyShopItemResponse answer, ReadTicket asked)
    {
        try
        {
            List<Entry> rewards = RewardsOf(answer);
            await UserCurrencyManager.Instance.Currencies.TakeChange(
                new()
                {
                    ok = true,
                    entries = answer.entries,
                    idempotent = answer.idempotent,
                },
                asked
            );
            bool isNews = !answer.idempotent && !IsOvertaken(rewards, asked);
            if (isNews)
                foreach (Entry untold in rewards.Where(static reward => !reward.HasFinalCount))
                    Add(untold);
            await RequestRefresh(ApplyConfirmed(rewards, isNews).Missing);
            return isNews ? rewards : [];
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Error("[wallet] what was bought could not be shown", problem);
            RecoverAuthority(Domain.Wallet | Domain.Inventory);
            return [];
        }
    }

    static List<Entry> RewardsOf(WalletBuyShopItemResponse answer) =>
        [
            .. (answer.inventoryRewards ?? []).Select(static reward => new Entry(
                reward.itemId,
                reward.count,
                reward.channel,
                reward.finalCount > 0 ? reward.finalCount : -1
            )),
        ];

    /// <summary>Adds at once what was bought. The true count is read afterwards.</summary>
    static void Add(Entry bought)
    {
        if (AccountItems.ItemOf(bought.ItemId) is { } item && bought.Place == "inventory")
            ItemManager.Instance.AddItem(item, bought.Count);
    }
}
