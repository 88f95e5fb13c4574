/// <summary>Whether the player has seen a blessing.</summary>
public sealed class BlessSetDiscoveredRequest
{
    public int blessItemId;
    public bool discovered;
    public string idempotencyKey = "";
}
