/*
 * Shows a product's name, picture and state in its row, and buys it at a press. PlaygroundStore
 * calls Show again after each change, and Show keeps the product for Buy, which chooses between
 * the purchase of a pass and a plain one.
 */
using Engine;
using OutGame.Backend;
using OutGame.IAP;

/// <summary>One thing that the store sells, and whether it can be bought now.</summary>
public sealed class PlaygroundWare : Component
{
    public required Button buy;

    string _product = "";

    public void Show(string product)
    {
        IAPManager store = IAPManager.Instance;
        // A demo finds the button by its product.
        _product = buy.Object.Name = product;
        RowContent row = Object.Need<RowContent>();
        row.title.Show(
            store.TryGetPackage(product, out PackageEntry? package) ? package.Name : "store.product." + product
        );
        // The first reward lends its picture; a product without rewards falls back to the row's
        // own icon.
        if (PurchaseRewards.List(product, isFirst: false, []) is [var first, ..])
            row.picture.picture = ExchangeGoods.PictureOf(first.itemType);
        else
            row.picture.picture = row.icon;
        bool isOrdered = store.HasPendingFetchedOrderForProduct(product),
            canBeBought = ShopManager.Instance.Packages.CanBuy(product);
        // The first case that fits wins: an open order hides that the product was bought, that
        // hides the days left of a membership, and the price shows only when none applies.
        if (isOrdered)
            row.below.Show("store.open");
        else if (!canBeBought)
            row.below.Show("store.bought");
        else if (DaysLeftOf(product) is { Length: > 0 } daysLeft)
            row.below.Value = daysLeft;
        else
            row.below.Value = store.GetLocalizedPrice(product);
        buy.isPressable = canBeBought && store.IsProductAvailableForPurchase(product);
    }

    protected override void Created() => buy.Clicked += Buy;

    /// <summary>
    /// Empty unless the product is a membership whose end is above 0, which lets Show go on to the
    /// price.
    /// </summary>
    static string DaysLeftOf(string product) =>
        UserCurrencyManager.Rules.memberships.Find(one => one.product == product) is { } sold
        && ShopManager.Instance.Members.EndOf(sold.id) is > 0 and var end
            ? MembershipTimes.InWords(end)
            : "";

    void Buy()
    {
        IAPManager store = IAPManager.Instance;
        // Only a package that names a pass takes this way, because the purchase needs the pass as
        // well as the product.
        if (Game.Of<Content>().Find<StorePackage>(_product) is { pass.Length: > 0 } package)
            store.PurchaseBattlePass(package.pass, _product);
        else
            store.Purchase(_product);
    }
}
