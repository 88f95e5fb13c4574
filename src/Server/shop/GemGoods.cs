/*
 * Sells what the account's economy lists in its shop: Buy finds the item, checks the quantity,
 * takes the gems and only then gives the goods. A failed step ends in Refuse, which sends the
 * error with the current balances.
 */
namespace Server;

/// <summary>Sells items for star gems, at the server's own prices.</summary>
static class GemGoods
{
    const string Unknown = "ERR_INVALID_ITEM",
        WrongNumber = "ERR_INVALID_QUANTITY",
        TooExpensive = "ERR_INSUFFICIENT_CURRENCY",
        Reason = "shop";

    [Function("walletBuyShopItemSecure")]
    static WalletBuyShopItemResponse Buy(Account account, WalletBuyShopItemRequest asked)
    {
        if (
            !Enum.TryParse(asked.itemType, ignoreCase: true, out ItemIDType item)
            || account.Economy.shop.Find(good => good.item == item) is not { } good
        )
            return Refuse(account, Unknown);
        // Must come before the payment: a negative quantity would turn the cost into a gain. With
        // 3 pieces at 50 gems, the purse changes by -150.
        if (asked.quantity < 1 || asked.quantity > ShopGood.MostAtOnce)
            return Refuse(account, WrongNumber);
        if (!Purse.TryChange(account, Purse.StarGem, -good.gems * asked.quantity, Reason))
            return Refuse(account, TooExpensive);
        MailGrantedRewardDto given = Rewards.Give(account, new() { item = item, count = asked.quantity });
        return new()
        {
            ok = true,
            entries = Purse.Of(account).Balances(),
            inventoryRewards =
            [
                new()
                {
                    itemId = given.itemId,
                    count = given.count,
                    channel = given.channel,
                    finalCount = given.finalCount,
                },
            ],
        };
    }

    static WalletBuyShopItemResponse Refuse(Account account, string error) =>
        new() { error = error, entries = Purse.Of(account).Balances() };
}
