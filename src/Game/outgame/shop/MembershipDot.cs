/// <summary>The red dot on the camp's button for memberships, as long as the free gems of the day lie there.</summary>
public sealed class MembershipDot() : CampDot(CampPinTarget.Membership)
{
    protected override bool IsWaiting => ShopNews.IsOn(ShopTab.Membership);

    protected override void Enabled()
    {
        ShopNews.Changed += Look;
        base.Enabled();
    }

    protected override void Disabled() => ShopNews.Changed -= Look;
}
