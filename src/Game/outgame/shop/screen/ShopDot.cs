using Engine;

/// <summary>The red dot on the camp's button for the shop, as long as something in it is free.</summary>
public sealed class ShopDot() : CampDot(CampPinTarget.Shop)
{
    /// <summary>Leaves the first moments of an arrival to what the player sees.</summary>
    const float DelaySeconds = 0.35f;

    protected override bool IsWaiting => ShopNews.HasAny;

    protected override void Enabled()
    {
        ShopNews.Changed += Look;
        After(DelaySeconds, static () =>
            ShopManager.Instance.Tickets.ReadOnce().Watch("asking for the tickets of the day")
        );
        base.Enabled();
    }

    protected override void Disabled() => ShopNews.Changed -= Look;
}
