/// <summary>The keys of the account, and how often a mode was entered for an advertisement today.</summary>
public sealed class WalletKeyResponse
{
    public bool ok;
    public string error = "";
    public int goldenKey;
    public int dimensionKey;
    public int rootKey;
    public string lastKeyRefillDate = "";
    public int dailyEventModeAdGoldenKeyCount;
    public int dailyEventModeAdDimensionKeyCount;
    public int dailyEventModeAdRootKeyCount;

    /// <summary>The day that these counts belong to.</summary>
    public string lastEventModeAdEntryDate = "";
    public bool idempotent;
}
