/// <summary>Digs.</summary>
public sealed class HiddenMineSpendPickaxeRequest
{
    public int amount = 1;
    public string idempotencyKey = "";

    /// <summary>How long ago the player has used them. Without a line, the server hears of it late.</summary>
    public int secondsAgo;
}
