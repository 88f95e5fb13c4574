using Engine;

namespace OutGame.IAP;

/// <summary>
/// The button that leads from a board of prizes to the supplies sold for it. Hidden when there are none.
/// </summary>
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
            if (PickupPackagePolicy.Find(product: null, period: null) is not { } sold)
                return;
            // The player may buy stones there, so their number has to be read anew.
            GachaManager.PickupCatalystConfidence.Invalidate();
            PopupCanvasManager
                .Instance.GetLimitedPackagePopup()
                .OpenPickupPackage(sold.Package.Id, sold.Period.periodId);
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
        if (Shop.Packages.ServerNow is not { } now || now < _boundary || !_reading.IsCompleted)
            return;
        // Comes before the question, so that the button also goes in time when the server can't be reached.
        Show();
        (_reading = ReadAgain()).Watch("the supplies of the next board");
    }

    void Show()
    {
        supplies.Object.IsOn = PickupPackagePolicy.Find(product: null, period: null) is not null;
        _boundary = 0;
        if (Shop.Packages.ServerNow is not { } now)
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
            await Shop.Packages.Read(isForced: true);
    }
}
