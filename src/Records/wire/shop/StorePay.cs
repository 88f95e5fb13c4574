/// <summary>The player has said yes to the store. No money flows.</summary>
public sealed class StorePayRequest
{
    public string productId = "";

    /// <summary>The player has promised to pay, but doesn't pay yet.</summary>
    public bool isLater;

    /// <summary>What the game binds to the order, if anything.</summary>
    public string profileId = "";
    public string idempotencyKey = "";
}

public sealed class StorePayResponse
{
    public bool ok;
    public string error = "";
    public StoreOrderFb order = new();
}
