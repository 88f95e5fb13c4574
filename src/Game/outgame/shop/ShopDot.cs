/// <summary>The red dot on the camp's button for the shop, as long as something in it is free.</summary>
public sealed class ShopDot() : CampDot(CampPinTarget.Shop)
{
    protected override bool IsWaiting => ShopNews.HasAny;

    protected override void Enabled()
    {
        ShopNews.Changed += Look;
        base.Enabled();
    }

    protected override void Disabled() => ShopNews.Changed -= Look;
}
