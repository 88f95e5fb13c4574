/// <summary>Asks for coins that a raid gives besides its fights.</summary>
public abstract class BorderBlockadeBonusRequest
{
    public string eventId = "";
    public string idempotencyKey = "";
    public string appVersion = "";
}

public abstract class BorderBlockadeBonusResponse
{
    public bool ok;
    public string error = "";
    public string eventId = "";
    public string rewardItemId = "";
    public string currencyAccountId = "";
    public int grantedAmount;
    public int rewardBalance;
    public bool idempotent;
}
