/// <summary>Digs.</summary>
public sealed class HiddenMineSpendPickaxeRequest
{
    public int amount = 1;
    public string idempotencyKey = "";
}
