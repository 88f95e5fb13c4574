/// <summary>The pages of the shop.</summary>
public enum ShopTab
{
    Summon = 0,
    Membership = 1,
    Package = 2,
    Currency = 3,
}
