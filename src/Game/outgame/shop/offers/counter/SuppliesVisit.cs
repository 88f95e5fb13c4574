/*
 * Fills the counter with the package of one period, looking it up anew for each showing and each
 * purchase, so that a package which is gone closes the counter or isn't bought.
 */
using OutGame.IAP;

/// <summary>Supplies for a board of prizes, as long as that is there.</summary>
sealed class SuppliesVisit(LimitedPackagePopupUI counter, string package, PickupPackagePeriodFb period)
    : OfferVisit(counter, package, OfferArrival.Manual)
{
    PickupPackagePolicy.Supplies? Found => PickupPackagePolicy.Find(Id, period.periodId);

    public override void Show()
    {
        if (Found is not { } supplies)
        {
            Counter.Close();
            return;
        }
        // An empty key falls back to a title resolved from the package's own name.
        string title =
            period.titleLocalizationKey.Length > 0
                ? period.titleLocalizationKey
                : LimitedPackagePopupUI.ResolvePackageTitle(Id, supplies.Package.Name);
        Counter.Lay(supplies.Package, title, about: PickupPackagePolicy.Category);
        Counter.remainTime.Object.IsOn = true;
        Counter.remainTime.Show("offer.left", supplies.Left);
    }

    public override void Buy(PackageEntry entry)
    {
        if (Found is not null)
            Store.PurchasePickupPackage(Id, period.periodId);
    }

    protected override void Count()
    {
        // Without a server time the counter stays open; at exactly endUtc it already closes.
        if (ShopManager.Instance.Packages.ServerNow is { } now && now >= period.endUtc)
            Counter.Close();
    }
}
