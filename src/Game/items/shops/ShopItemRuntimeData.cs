using System.Diagnostics.CodeAnalysis;

/// <summary>One place on a counter, and what lies there.</summary>
public sealed class ShopItemRuntimeData
{
    /// <summary>Null for an empty place.</summary>
    public Item? item;

    /// <summary>The price before karma changes it.</summary>
    public int finalPrice;
    public bool isDiscounted,
        isSold;

    /// <summary>
    /// The blessing that is sold here. A sold place keeps it until the player has laid it on his board or refused it.
    /// </summary>
    public BlessInstance? blessing;

    /// <summary>Whether a blessing is paid for, but not yet handed over.</summary>
    public bool IsOwed => isSold && blessing is not null;

    /// <summary>
    /// Whether this is a blessing that comes only once in a run, and the hero has meanwhile found it elsewhere.
    /// </summary>
    public bool IsGone =>
        item is Bless { canAppearMultipleTimes: false } once
        && BlessManager.Instance.Offers.IsBlessingBlockedForRandomOffer(once.itemID, allowDiscardedFallback: true);

    [MemberNotNullWhen(true, nameof(item))]
    public bool CanBeBought => item is not null && !isSold && !IsGone;
}
