/// <summary>Tells the red dots whether something in the shop is free right now.</summary>
public static class ShopNews
{
    /// <summary>Raised when one of these may have changed.</summary>
    public static event Action? Changed
    {
        add
        {
            Shop.Gems.Changed += value;
            Shop.Box.Changed += value;
            Shop.Tickets.Changed += value;
        }
        remove
        {
            Shop.Gems.Changed -= value;
            Shop.Box.Changed -= value;
            Shop.Tickets.Changed -= value;
        }
    }

    static ShopManager Shop => ShopManager.Instance;

    public static bool HasAny => HasSupply || HasBox || HasGems;

    /// <summary>Whether a box can be opened today, for an advertisement at least.</summary>
    public static bool HasBox => Shop.Box is { IsKnown: true, LeftToday: > 0 };

    /// <summary>
    /// Whether the gems of the day can be taken. They lie on a page that opens only with the third stage.
    /// </summary>
    public static bool HasGems => ShopUI.IsMembershipShopTabUnlocked() && Shop.Gems.CanClaim;
    public static bool HasSupply => Shop.Tickets.CanClaim;
}
