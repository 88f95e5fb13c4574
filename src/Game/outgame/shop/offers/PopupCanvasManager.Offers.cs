using OutGame.IAP;

/// <summary>What Zeriz offers in the camp for a while.</summary>
public sealed partial class PopupCanvasManager
{
    public LimitedPackagePopupUI GetLimitedPackagePopup() => GetPopup<LimitedPackagePopupUI>();

    public void OpenLimitedPackage(string packageId) => GetLimitedPackagePopup().OpenPackage(packageId);

    /// <summary>False when there is no step that he could buy.</summary>
    public bool OpenStepUpPackage()
    {
        List<PackageEntry> steps = LimitedPackageCampService.GetStepUpBundleEntries();
        if (
            LimitedPackageCampService.IsStepUpBundleAvailableOnCamp()
            && GetLimitedPackagePopup().OpenStepUpBundle(steps, LimitedPackageCampService.StepUpBundleKey)
        )
            return true;
        OfferDoors.Refresh();
        return false;
    }
}
