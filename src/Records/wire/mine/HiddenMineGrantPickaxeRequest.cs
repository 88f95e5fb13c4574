/// <summary>Pickaxes that were won.</summary>
public sealed class HiddenMineGrantPickaxeRequest
{
    public int amount;
    public string idempotencyKey = "";
    public string reason = "";
}
