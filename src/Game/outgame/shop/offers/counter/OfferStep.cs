using Engine;
using OutGame.IAP;

/// <summary>One of three packages that follow each other: for sale now, bought, or still to come.</summary>
public sealed class OfferStep : Component
{
    public required OfferGood good;
    public required Text worth,
        price;
    public required Box worthTag,
        later;
    public required Button buy;

    public PackageEntry? Package { get; private set; }

    /// <param name="package">Null hides the card, which would show an older price.</param>
    public void Show(PackageEntry? package)
    {
        Package = package;
        Object.IsOn = package is not null;
        if (package is null)
            return;
        if (package.Rewards is [var first, ..])
            good.Show(first);
        worthTag.Object.IsOn = package.EfficiencyMultiplier > 0;
        worth.Show("shop.worth", package.EfficiencyMultiplier);
        price.Value = IAPManager.Instance.GetLocalizedPrice(package.Id);
        bool isBought = ShopManager.Instance.Packages.Find(package.Id) is { PurchasedCount: > 0 };
        bool isOpen =
            !isBought && OfferBook.IsForSale(package) && IAPManager.Instance.IsProductAvailableForPurchase(package.Id);
        buy.Object.IsOn = isOpen;
        good.done.Object.IsOn = isBought;
        later.Object.IsOn = !isOpen && !isBought;
    }
}
