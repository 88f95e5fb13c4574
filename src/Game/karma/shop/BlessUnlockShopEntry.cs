/// <summary>Unlocks a blessing for good: a certain one, or any of a tier.</summary>
public sealed class BlessUnlockShopEntry : ShopEntry
{
    public int targetBlessId;
    public BlessUnlockTier randomUnlockFromTier;
}
