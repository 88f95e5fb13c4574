using Engine;

namespace OutGame.IAP;

/// <summary>
/// Buys the paid half of a pass. Which pass a purchase is for is kept on the disk: the store may name the order only
/// days later, in another run of the game, and doesn't know the pass.
/// </summary>
sealed class PassPurchases(IAPManager iap)
{
    const string PassKey = "iap.pending_battle_pass.pass_id",
        ProductKey = "iap.pending_battle_pass.product_id";
    const string Begin = "pass_",
        End = "_premium";

    string _pass = "",
        _product = "";

    static KeyValueStore Kept => Game.Of<KeyValueStore>();

    /// <summary>
    /// Finds the pass that an order has opened: "pass_spring_premium" opens "spring". Several entitlements may name the
    /// same pass, but not two different ones.
    /// </summary>
    public static bool TryResolveGrantedBattlePassId(IReadOnlyList<string> entitlements, out string passId)
    {
        List<string> passes =
        [
            .. entitlements
                .Where(static one =>
                    one.StartsWith(Begin, StringComparison.Ordinal)
                    && one.EndsWith(End, StringComparison.Ordinal)
                    && one.Length > Begin.Length + End.Length
                )
                .Select(static one => one[Begin.Length..^End.Length])
                .Where(static pass => !pass.Any(char.IsWhiteSpace))
                .Distinct(),
        ];
        passId = passes is [var only] ? only : "";
        return passes.Count == 1;
    }

    // While no pass is being bought, an order whose product the server left out would count as one.
    public bool IsPass(string product) =>
        IAPManager.IsBattlePassProduct(product) || _pass.Length > 0 && product == _product;

    /// <summary>The pass that a product is for. Empty when it isn't known here; then the server knows it.</summary>
    public string PassOf(string product) => product == _product ? _pass : "";

    public void Buy(string pass, string told)
    {
        string product = told.Trim();
        string? refusal =
            pass.Length == 0 ? StoreMessages.NoPass
            : !IsSoldAsPass(product) ? StoreMessages.NoProduct
            : !iap.IsProductPubliclyAvailable(product) ? StoreMessages.NotForSale
            : null;
        if (refusal is not null)
        {
            PurchaseFlow.ShowFailure(refusal);
            return;
        }
        iap.Flow.Buy(product, pass: pass).Watch("a purchase");
    }

    /// <summary>
    /// Reads which pass was being bought when the game was last closed. A pass without its product, or a product
    /// without its pass, is useless and forgotten.
    /// </summary>
    public void Remember()
    {
        _pass = Kept.GetText(PassKey);
        _product = Kept.GetText(ProductKey);
        bool hasPass = _pass.Length > 0,
            hasProduct = _product.Length > 0;
        if (hasPass != hasProduct)
            Forget();
    }

    /// <summary>Forgets the product, since its pass was bought, or won't be.</summary>
    public void Forget(string product)
    {
        if (product == _product)
            Forget();
    }

    /// <summary>Called just before the store is asked, since the game may be killed while the player pays.</summary>
    public void Keep(string pass, string product)
    {
        _pass = pass;
        _product = product;
        Kept.SetText(PassKey, pass);
        Kept.SetText(ProductKey, product);
        Kept.Flush();
    }

    void Forget()
    {
        _pass = "";
        _product = "";
        Kept.Delete(PassKey);
        Kept.Delete(ProductKey);
        Kept.Flush();
    }

    bool IsSoldAsPass(string product) =>
        IAPManager.IsBattlePassProduct(product)
        || iap.Catalog.Find(product) is { } package
            && package.ProductType.Equals("NonConsumable", StringComparison.OrdinalIgnoreCase);
}
