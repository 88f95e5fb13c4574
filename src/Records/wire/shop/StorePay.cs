/// <summary>The player has said yes to the store. No money flows.</summary>
public sealed class StorePayRequest
{
    public string productId = "";

    /// <summary>He pays, but not yet.</summary>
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
