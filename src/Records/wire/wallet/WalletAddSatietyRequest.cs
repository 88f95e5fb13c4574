/// <summary>Stamina from food, an advertisement or gems.</summary>
public sealed class WalletAddSatietyRequest
{
    public int amount;
    public string source = "";
    public string idempotencyKey = "";
}
