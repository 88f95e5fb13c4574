using Engine;
using OutGame.IAP;

/// <summary>One membership: the days that it still lasts, or else its price, or how to win it.</summary>
public sealed class MembershipCard : Component
{
    public required Button buy;
    public required Box active;
    public required Text price,
        days,
        how;

    /// <summary>The server's name of the membership.</summary>
    public string membership = "";

    public bool IsOwned { get; private set; }

    EndClock LastDay => field ??= new(days);
    Membership Record => UserCurrencyManager.Rules.memberships.First(one => one.id == membership);

    public void Show()
    {
        long expiresAt = ShopManager.Instance.Members.EndOf(membership);
        Membership record = Record;
        IAPManager store = IAPManager.Instance;
        bool isSold =
            store.IsProductPubliclyAvailable(record.product) && store.IsProductAvailableForPurchase(record.product);
        IsOwned = MembershipTimes.IsActive(expiresAt);
        LastDay.Stop();
        active.Object.IsOn = IsOwned;
        buy.Object.IsOn = !IsOwned && isSold;
        how.Object.IsOn = !IsOwned && !isSold;
        Object.IsOn = IsOwned || isSold || record is { fromStage: > 0 } or { fromMineFloor: > 0 };
        if (IsOwned)
            ShowDays(expiresAt);
        if (isSold)
            price.WriteBy(() => store.PriceOrOrder(record.product));
        if (record.fromMineFloor > 0)
            how.Show("membership.from_mine", record.fromMineFloor, record.days);
        else
            how.Show("membership.from_stage", record.fromStage, record.days);
    }

    /// <summary>Lets the time of the last day run. True when the membership has just ended.</summary>
    public bool Look() => LastDay.Look(Clock);

    protected override void Created() => buy.Authored += () => IAPManager.Instance.Purchase(Record.product);

    /// <summary>Shows whole days. Only on the last day the time runs.</summary>
    void ShowDays(long expiresAt)
    {
        if (MembershipTimes.IsForEver(expiresAt))
            days.Show("membership.forever");
        else if (MembershipTimes.DaysLeft(expiresAt) is > 0 and var whole)
            days.Show("time.left", new TimeLeft(whole * DailyResetPolicy.DayMs));
        else
            LastDay.Show(expiresAt * 1000);
    }
}
