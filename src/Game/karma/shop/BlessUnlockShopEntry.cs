/// <summary>Opens a blessing for good: this one, or any of a tier.</summary>
public sealed class BlessUnlockShopEntry : ShopEntry
{
    public int targetBlessId;
    public BlessUnlockTier randomUnlockFromTier;
}
