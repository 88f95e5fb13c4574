/// <summary>Orders that were placed and not confirmed yet.</summary>
public sealed class StoreGetOrdersResponse
{
    public List<StoreOrderFb> orders = [];
}

public sealed class StoreOrderFb
{
    public string transactionId = "";
    public string productId = "";
    public string receipt = "";

    /// <summary>Until it is paid; 0 once it is.</summary>
    public int secondsToPay;
}
