using Engine;
using OutGame.Backend;

/// <summary>
/// The free gift that lies on the counter once a day. The player has it from the tap on, and the server hears of it as
/// soon as it can be reached.
/// </summary>
public sealed class CounterGift : Component
{
    /// <summary>What lies there, and what stands in its place once it was taken.</summary>
    public required Box goods,
        taken;
    public required Button claim;
    public required Box wait;
    public required Text waitTime,
        holds;

    /// <summary>The page on which it lies, which says what it is: each page has one such gift at most.</summary>
    public required ShopTab page;

    ShopClock WaitClock => field ??= new(waitTime);
    ICounterGift Gift => ShopManager.Instance.Gifts.OfType<ICounterGift>().Single(gift => gift.Page == page);

    protected override void Created() => claim.Authored += () => Gift.Give().Watch("taking the gift of the day");

    protected override void Enabled()
    {
        Gift.Changed += Show;
        holds.Show("shop.gift_holds", [.. Gift.Holds.Select(static thing => (object)thing.amount)]);
        Show();
    }

    protected override void Disabled() => Gift.Changed -= Show;

    protected override void Update()
    {
        if (Gift is { IsKnown: true, CanClaim: false } gift)
            WaitClock.Show(gift.SecondsLeft);
    }

    void Show()
    {
        bool isTaken = Gift is { IsKnown: true, CanClaim: false };
        goods.Object.IsOn = !isTaken;
        claim.Object.IsOn = !isTaken;
        taken.Object.IsOn = isTaken;
        wait.Object.IsOn = isTaken;
        claim.isPressable = Gift.CanClaim;
    }
}
