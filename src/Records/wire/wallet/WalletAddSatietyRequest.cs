/// <summary>Stamina from food, an advertisement or gems.</summary>
public sealed class WalletAddSatietyRequest
{
    public int amount;
    public string source = "";
    public string idempotencyKey = "";

    /// <summary>How long ago the player has eaten. Without a line, the server hears of it late.</summary>
    public int secondsAgo;
}
