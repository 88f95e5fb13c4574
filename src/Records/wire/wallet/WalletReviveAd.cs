/// <summary>The hero has stood up again for an advertisement.</summary>
public sealed class WalletReviveAdRequest
{
    public string idempotencyKey = "";
}

public sealed class WalletReviveAdResponse
{
    public bool ok;
    public string error = "";
    public int dailyReviveAdCount;
    public string lastReviveAdDate = "";
    public long lastSaveTimeTicks;
    public bool idempotent;
}
