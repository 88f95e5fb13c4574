/// <summary>Asks our own store about some of its goods.</summary>
public sealed class StoreGetProductsRequest
{
    public List<string> productIds = [];
}

public sealed class StoreGetProductsResponse
{
    public List<StoreProductFb> products = [];
}

public sealed class StoreProductFb
{
    public string productId = "";

    /// <summary>A text of the game, by its key.</summary>
    public string title = "";

    /// <summary>0 for what isn't sold.</summary>
    public int price;
    public string currency = "";
    public bool isForSale;
}
