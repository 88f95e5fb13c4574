namespace OutGame.IAP;

/// <summary>Offers that fit what the player has just done. There are none yet.</summary>
public static class LimitedPackageCampService
{
    /// <param name="accountGeneration">Of the account that has bought something, or couldn't.</param>
    public static void NotifyCommerceStateChanged(int accountGeneration) { }
}
