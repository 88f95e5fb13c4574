using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>What may still be bought of each package.</summary>
public partial class ShopManager
{
    /// <summary>Raised for each new answer, and when everything was forgotten.</summary>
    public event Action? OnPackagePurchaseAvailabilityChanged;

    /// <inheritdoc cref="PackagesLeft.Questions"/>
    public int PackagePurchaseAvailabilityRequestGeneration => Packages.Questions;

    /// <param name="forceNewRequest">One that is under way may not know yet of what was just bought.</param>
    /// <returns>Whether an answer came that counts.</returns>
    public Task<bool> RefreshPackagePurchaseAvailabilityAsync(bool forceNewRequest) => Packages.Read(forceNewRequest);

    /// <summary>
    /// Whether a package can be bought. True as long as nobody knows better, since the server has the last word.
    /// </summary>
    public bool IsPackagePurchasable(string productId) => Packages.Find(productId) is not { CanPurchase: false };

    public bool TryGetPackagePurchaseAvailability(
        string productId,
        [NotNullWhen(true)] out PackagePurchaseAvailabilityState? state
    ) => (state = Packages.Find(productId)) is not null;

    /// <param name="nowUtc">In seconds since 1970, by the server's clock.</param>
    public bool TryGetPackageServerNowUtc(out long nowUtc) => (nowUtc = Packages.ServerNow ?? 0) > 0;

    public void ClearPackagePurchaseAvailabilityForContextChange() => Packages.Forget();

    internal void TellPackagesChanged()
    {
        OnPackagePurchaseAvailabilityChanged.Tell("shop");
        TellRefreshed();
    }
}
