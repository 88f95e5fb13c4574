/// <summary>The dot on the memberships, where the gems of the day lie.</summary>
public sealed class MembershipDot() : CampDot(CampPinTarget.Membership)
{
    protected override bool IsWaiting => ShopNews.HasGems;

    protected override void Enabled()
    {
        ShopManager.Instance.Gems.Changed += Look;
        base.Enabled();
    }

    protected override void Disabled() => ShopManager.Instance.Gems.Changed -= Look;
}
