/// <summary>The game has given what was paid for, and the store can forget the order.</summary>
public sealed class StoreConfirmRequest
{
    public string transactionId = "";
}

public sealed class StoreConfirmResponse
{
    public bool ok;
}
