namespace OutGame.IAP;

/// <summary>Names that others use, and the game itself doesn't.</summary>
public sealed partial class IAPManager
{
    /// <summary>
    /// Whether an order is settled, since the store no longer lists it. A key that could belong to any order of the
    /// product counts only when none of them is listed. The game itself asks its <see cref="OrderBook"/>.
    /// </summary>
    public static bool ShouldPrunePendingOrderKey(
        string orderKey,
        bool keyPresentInFetchSnapshot,
        bool productHasAnyFetchedOrder
    ) =>
        orderKey.StartsWith("store_", StringComparison.Ordinal) || orderKey.StartsWith("sku_", StringComparison.Ordinal)
            ? !productHasAnyFetchedOrder
            : !keyPresentInFetchSnapshot;
}
