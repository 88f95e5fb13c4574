using OutGame.IAP;

/// <summary>Opens what Zeriz offers in the camp for a while.</summary>
public sealed partial class PopupCanvasManager
{
    public LimitedPackagePopupUI GetLimitedPackagePopup() => GetPopup<LimitedPackagePopupUI>();

    public void OpenLimitedPackage(string packageId) => GetLimitedPackagePopup().OpenPackage(packageId);

    /// <summary>Opens the three steps. False when there is none that the player could buy.</summary>
    public bool OpenStepUpPackage()
    {
        List<PackageEntry> steps = LimitedPackageCampService.GetStepUpBundleEntries();
        if (
            LimitedPackageCampService.Own.Steps.IsAvailable(steps)
            && GetLimitedPackagePopup().OpenStepUpBundle(steps, LimitedPackageCampService.StepUpBundleKey)
        )
            return true;
        OfferDoors.Refresh();
        return false;
    }
}
