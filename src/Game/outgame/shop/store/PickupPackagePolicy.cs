using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;

namespace OutGame.IAP;

/// <summary>
/// Supplies for boards of prizes: packages that are sold only in certain weeks (periods), and at most twice in each.
/// </summary>
public static class PickupPackagePolicy
{
    public const string Category = StorePackage.Supplies;

    const int Limit = StorePackage.SuppliesLimit;

    public static bool IsPickup(string category) =>
        category.Trim().Equals(Category, StringComparison.OrdinalIgnoreCase);

    /// <summary>Whether a package is sold now, in exactly one period, and something is left in it.</summary>
    /// <param name="periodId">Null for any period.</param>
    public static bool TryResolve(
        PackageEntry entry,
        string? periodId,
        long nowUtc,
        IReadOnlyList<PickupPackageAvailabilityFb>? availability,
        [NotNullWhen(true)] out PickupPackagePeriodFb? period,
        out int remaining
    )
    {
        period = null;
        remaining = 0;
        if (availability is null || !IsWhole(entry))
            return false;
        List<PickupPackagePeriodFb> running = entry.Pickups.FindAll(one =>
            (string.IsNullOrEmpty(periodId) || one.periodId == periodId) && IsRunning(one, nowUtc)
        );
        if (running is not [var only])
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

    /// <inheritdoc cref="Find"/>
    public static bool TryGetAvailable(
        string? productId,
        string? periodId,
        [NotNullWhen(true)] out PackageEntry? entry,
        [NotNullWhen(true)] out PickupPackagePeriodFb? period,
        out int remaining
    )
    {
        if (Find(productId, periodId) is not { } found)
        {
            entry = null;
            period = null;
            remaining = 0;
            return false;
        }
        (entry, period, remaining) = found;
        return true;
    }

    /// <summary>
    /// The supplies that can be bought now. Two packages at once would be a mistake of the server, and count as none.
    /// </summary>
    /// <param name="product">Null for any package.</param>
    /// <param name="period">Null for any period.</param>
    internal static Supplies? Find(string? product, string? period)
    {
        IAPManager iap = IAPManager.Instance;
        ShopManager shop = ShopManager.Instance;
        if (!iap.HasLoadedPackageCatalogForCurrentContext || shop.Packages.ServerNow is not { } now)
            return null;
        List<Supplies> found = [];
        foreach (PackageEntry package in iap.GetPackagesByRawCategory(Category))
            if (
                (string.IsNullOrEmpty(product) || package.Id == product)
                && iap.HasPickupStoreMetadata(package.Id)
                && !iap.HasPendingFetchedOrderForProduct(package.Id)
                && shop.Packages.Find(package.Id) is { } state
                && TryResolve(package, period, now, state.Pickups, out PickupPackagePeriodFb? running, out int left)
            )
                found.Add(new(package, running, left));
        return found is [var only] ? only : null;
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

    /// <summary>Whether the server has told all that a package of supplies needs.</summary>
    static bool IsWhole(PackageEntry package) =>
        package is { enabled: true, Rewards.Count: > 0 }
        && IsPickup(package.Category)
        && !string.IsNullOrWhiteSpace(package.Id)
        && package.Rewards.TrueForAll(static reward => !string.IsNullOrWhiteSpace(reward.Type) && reward.Amount > 0);

    static bool IsRunning(PickupPackagePeriodFb period, long nowUtc) =>
        !string.IsNullOrWhiteSpace(period.periodId)
        && period.startUtc > 0
        && period.startUtc <= nowUtc
        && nowUtc < period.endUtc;

    /// <param name="Left">How many can still be bought in this period.</param>
    internal sealed record Supplies(PackageEntry Package, PickupPackagePeriodFb Period, int Left);
}
