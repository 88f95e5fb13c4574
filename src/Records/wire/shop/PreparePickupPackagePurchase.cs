/// <summary>Reserves a package of a pickup period before the store is opened.</summary>
public sealed class PreparePickupPackagePurchaseRequest
{
    public string internalProductId = "";
    public string periodId = "";
    public string appVersion = "";
    public string platform = "";

    /// <summary>A new one for each try.</summary>
    public string requestId = "";
}

public sealed class PreparePickupPackagePurchaseResponse
{
    public string intentId = "";
}
