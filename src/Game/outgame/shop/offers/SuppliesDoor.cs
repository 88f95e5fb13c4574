using Engine;

namespace OutGame.IAP;

/// <summary>Leads from a board of prizes to what is sold for it, as long as there is something.</summary>
public sealed class SuppliesDoor : Component
{
    public required Button supplies;

    Task _reading = Task.CompletedTask;
    double _nextLook;

    /// <summary>When the next time of a package begins or ends, in seconds since 1970; 0 for never.</summary>
    long _boundary;

    StoreChanges Changes => field ??= new(Show);
    static ShopManager Shop => ShopManager.Instance;

    protected override void Created() =>
        supplies.Authored += static () =>
        {
            if (
                !PickupPackagePolicy.TryGetAvailable(
                    productId: null,
                    periodId: null,
                    out PackageEntry? entry,
                    out PickupPackagePeriodFb? period,
                    out _
                )
            )
                return;
            // The player may buy stones there, so their number has to be read anew.
            GachaManager.PickupCatalystConfidence.Invalidate();
            PopupCanvasManager.Instance.GetLimitedPackagePopup().OpenPickupPackage(entry.Id, period.periodId);
        };

    protected override void Enabled()
    {
        Changes.Listen();
        Show();
    }

    protected override void Disabled() => Changes.Leave();

    protected override void Update()
    {
        if (_boundary == 0 || !Clock.IsRealOver(_nextLook))
            return;
        _nextLook = Clock.RealTime + 1;
        if (!Shop.TryGetPackageServerNowUtc(out long now) || now < _boundary || !_reading.IsCompleted)
            return;
        // Without a line, too, the door goes with the last package.
        Show();
        (_reading = ReadAgain()).Watch("the supplies of the next board");
    }

    void Show()
    {
        supplies.Object.IsOn = PickupPackagePolicy.TryGetAvailable(
            productId: null,
            periodId: null,
            out _,
            out _,
            out _
        );
        _boundary = 0;
        if (!Shop.TryGetPackageServerNowUtc(out long now))
            return;
        foreach (PackageEntry package in IAPManager.Instance.GetPackagesByRawCategory(PickupPackagePolicy.Category))
            if (
                PickupPackagePolicy.GetNextBoundaryUtc(package.Pickups, now) is > 0 and var next
                && (_boundary == 0 || next < _boundary)
            )
                _boundary = next;
    }

    async Task ReadAgain()
    {
        bool isRead = await IAPManager.Instance.ReloadPackageCatalogAsync(forceRefresh: true);
        if (isRead)
            await Shop.RefreshPackagePurchaseAvailabilityAsync(forceNewRequest: true);
    }
}
