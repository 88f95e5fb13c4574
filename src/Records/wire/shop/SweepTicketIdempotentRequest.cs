/// <summary>Takes the day's tickets of a package.</summary>
public sealed class SweepTicketIdempotentRequest
{
    public string idempotencyKey = "";
}
