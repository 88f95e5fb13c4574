using Engine;
using OutGame.Auth;

namespace OutGame.IAP;

/// <summary>Offers that fit what the player has just done.</summary>
public static class LimitedPackageCampService
{
    public static ICampOffers? Offers => Game.Find<ICampOffers>();

    /// <summary>Another account plays from now on.</summary>
    public static void ClearAccountScopedCache() => IAPManager.InstanceOrNone?.InvalidatePackageCatalogForAccountChange();

    /// <param name="accountGeneration">Of the account that has bought something, or couldn't.</param>
    public static void NotifyCommerceStateChanged(int accountGeneration)
    {
        if (Offers is not { } offers || accountGeneration != AccountScopedCacheCoordinator.CurrentGeneration) return;
        offers.NotifyCommerceStateChanged();
        GameManager.InstanceOrNone?.QueueCommerceEquipmentReturn();
    }

    /// <summary>A single package, or a bundle that is bought step by step.</summary>
    public sealed record AutoPopupCandidate(Presentation Presentation, string PackageId, string BundleKey, IReadOnlyList<string> BundleEntries)
    {
        public static AutoPopupCandidate ForPackage(string packageId) => new(Presentation.SinglePackage, packageId, "", []);
    }

    public enum Presentation
    {
        SinglePackage = 0,
        StepUpBundle = 1,
    }
}
