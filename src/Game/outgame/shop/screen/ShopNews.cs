/// <summary>What costs nothing just now, for the red dots.</summary>
static class ShopNews
{
    static ShopManager? Shop => ShopManager.InstanceOrNone;

    /// <summary>One that can be opened today, for an advertisement at least.</summary>
    public static bool HasBox => Shop is { Box: { IsKnown: true, LeftToday: > 0 } };

    /// <summary>They lie on a page that opens only with the third stage.</summary>
    public static bool HasGems =>
        ShopUI.IsMembershipShopTabUnlocked() && Shop is { Gems: { IsKnown: true, CanClaim: true } };
    public static bool HasSupply => Shop is { Tickets: { IsKnown: true, CanClaim: true } };
}
