using OutGame.Backend;

/// <summary>Tells the red dots whether something in the shop is free right now.</summary>
public static class ShopNews
{
    /// <summary>Raised when one of these may have changed.</summary>
    public static event Action? Changed
    {
        add
        {
            foreach (IFreeGift gift in ShopManager.Instance.Gifts)
                gift.Changed += value;
        }
        remove
        {
            foreach (IFreeGift gift in ShopManager.Instance.Gifts)
                gift.Changed -= value;
        }
    }

    public static bool HasAny => Enum.GetValues<ShopTab>().Any(IsOn);

    /// <summary>Whether a gift waits on a page. What lies on a locked one puts a dot nowhere.</summary>
    public static bool IsOn(ShopTab page) =>
        ShopUI.IsUnlocked(page) && ShopManager.Instance.Gifts.Any(gift => gift.Page == page && gift.IsWaiting);
}
