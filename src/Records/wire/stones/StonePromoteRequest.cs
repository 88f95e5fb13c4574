/// <summary>Raises a stone's rarity, and gives it one more option.</summary>
public sealed class StonePromoteRequest
{
    public string instanceId = "";
    public StoneSubOptionEntryFb newSubOption = new();
    public string idempotencyKey = "";
}
