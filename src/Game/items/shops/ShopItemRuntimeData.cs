/// <summary>One place on a counter, and what lies there.</summary>
public sealed class ShopItemRuntimeData
{
    /// <summary>Null for an empty place.</summary>
    public Item? item;

    /// <summary>Before karma changes it.</summary>
    public int finalPrice;
    public bool isDiscounted,
        isSold;

    /// <summary>
    /// The very one that is sold. A sold place keeps it until the hero has decided what becomes of it.
    /// </summary>
    public BlessInstance? blessing;

    /// <summary>Paid for, and not yet in the hero's hands.</summary>
    public bool IsOwed => isSold && blessing is not null;

    /// <summary>The thing comes once in a run, and the hero has found it elsewhere since it was laid out.</summary>
    public bool IsGone =>
        item is Bless { canAppearMultipleTimes: false } once
        && BlessManager.Instance.Offers.IsBlessingBlockedForRandomOffer(once.itemID, allowDiscardedFallback: true);

    public bool CanBeBought => item is not null && !isSold && !IsGone;
}
