/// <summary>A stone that was found.</summary>
public sealed class StoneAddRequest
{
    public int itemId;
    public int rarity;
    public List<StoneSubOptionEntryFb> subOptions = [];
    public string idempotencyKey = "";
}
