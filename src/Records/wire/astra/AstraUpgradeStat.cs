/// <summary>Makes all heroes stronger for good, for star seeds.</summary>
public sealed class AstraUpgradeStatRequest
{
    /// <summary>"attack" or "hp".</summary>
    public string statType = "";
    public string idempotencyKey = "";
}

public sealed class AstraUpgradeStatResponse
{
    public bool ok;
    public string error = "";
    public string statType = "";
    public int newAttackLevel;
    public int newHpLevel;
    public int newStarSeedBalance;
    public int cost;
    public bool idempotent;
}
