using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;

namespace OutGame.IAP;

/// <summary>Packages that are sold in certain weeks only, twice in each.</summary>
public static class PickupPackagePolicy
{
    public const string Category = StorePackage.Supplies;

    const int Limit = StorePackage.SuppliesLimit;

    public static bool IsPickup(string category) =>
        category.Trim().Equals(Category, StringComparison.OrdinalIgnoreCase);

    /// <summary>Whether exactly one period fits, and something is left in it. Two that fit count as none.</summary>
    /// <param name="periodId">Null for any period.</param>
    public static bool TryResolve(
        PackageEntry entry,
        string? periodId,
        long nowUtc,
        IReadOnlyList<PickupPackageAvailabilityFb>? availability,
        out PickupPackagePeriodFb? period,
        out int remaining
    )
    {
        period = null;
        remaining = 0;
        if (
            entry is not { enabled: true, Rewards.Count: > 0 }
            || !IsPickup(entry.Category)
            || string.IsNullOrWhiteSpace(entry.Id)
            || availability is null
        )
            return false;
        if (entry.Rewards.Any(static reward => string.IsNullOrWhiteSpace(reward.Type) || reward.Amount < 1))
            return false;
        List<PickupPackagePeriodFb> fitting =
        [
            .. entry.Pickups.Where(one =>
                !string.IsNullOrWhiteSpace(one.periodId)
                && (string.IsNullOrEmpty(periodId) || one.periodId == periodId)
                && one.startUtc > 0
                && one.startUtc <= nowUtc
                && nowUtc < one.endUtc
            ),
        ];
        if (fitting is not [var only])
            return false;
        if (
            availability.Where(one => one.PeriodId == only.periodId).ToList()
            is not [{ CanPurchase: true, LimitCount: Limit, PurchasedCount: >= 0 and < Limit } left]
        )
            return false;
        period = only;
        remaining = Limit - left.PurchasedCount;
        return true;
    }

    /// <summary>The package that can be bought now. Two of them count as none.</summary>
    /// <param name="productId">Null for any package.</param>
    public static bool TryGetAvailable(
        string? productId,
        string? periodId,
        [NotNullWhen(true)] out PackageEntry? entry,
        [NotNullWhen(true)] out PickupPackagePeriodFb? period,
        out int remaining
    )
    {
        entry = null;
        period = null;
        remaining = 0;
        IAPManager iap = IAPManager.Instance;
        ShopManager shop = ShopManager.Instance;
        if (!iap.HasLoadedPackageCatalogForCurrentContext || !shop.TryGetPackageServerNowUtc(out long now))
            return false;
        foreach (PackageEntry package in iap.GetPackagesByRawCategory(Category))
        {
            if (
                !string.IsNullOrEmpty(productId) && package.Id != productId
                || !iap.HasPickupStoreMetadata(package.Id)
                || iap.HasPendingFetchedOrderForProduct(package.Id)
            )
                continue;
            if (
                !shop.TryGetPackagePurchaseAvailability(package.Id, out PackagePurchaseAvailabilityState? state)
                || !TryResolve(package, periodId, now, state.Pickups, out PickupPackagePeriodFb? found, out int left)
            )
                continue;
            if (entry is not null)
            {
                entry = null;
                period = null;
                remaining = 0;
                return false;
            }
            entry = package;
            period = found;
            remaining = left;
        }
        return entry is not null;
    }

    /// <summary>When the next period begins or ends; 0 for never.</summary>
    public static long GetNextBoundaryUtc(IReadOnlyList<PickupPackagePeriodFb> periods, long nowUtc)
    {
        long next = 0;
        foreach (PickupPackagePeriodFb one in periods)
        {
            if (one.startUtc < 1 || one.startUtc >= one.endUtc)
                continue;
            long own = nowUtc < one.startUtc ? one.startUtc : one.endUtc;
            if (own > nowUtc && (next == 0 || own < next))
                next = own;
        }
        return next;
    }

    /// <summary>Binds an order to its account without telling the store who that is.</summary>
    public static string BuildGoogleObfuscatedAccountId(string? uid) =>
        string.IsNullOrWhiteSpace(uid)
            ? throw new ArgumentException("A signed-in account is required for pickup purchases.", nameof(uid))
            : Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes("morvek-app:iap:" + uid)));
}
