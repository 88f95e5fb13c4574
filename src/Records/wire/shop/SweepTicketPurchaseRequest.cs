/// <summary>Buys sweep tickets for star gems.</summary>
public sealed class SweepTicketPurchaseRequest
{
    public string idempotencyKey = "";
    public int quantity;
}
