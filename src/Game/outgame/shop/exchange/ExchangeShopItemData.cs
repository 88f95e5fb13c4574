/// <summary>
/// One side of an offer: a thing and how much of it. What is left of the offer stands with its price.
/// </summary>
public sealed class ExchangeShopItemData
{
    int _made,
        _left = -1,
        _waiting;

    public string ItemKey { get; init; } = "";
    public int Amount { get; init; }
    public string ExchangeId { get; init; } = "";

    /// <summary>
    /// How often a player can take the offer, each day or in the whole event; below 1 without a limit.
    /// </summary>
    public int MaxPurchasePerUser { get; private set; }

    /// <summary>How often the offer was taken, with exchanges that the server hasn't answered yet.</summary>
    public int PurchasedCount => _made + _waiting;

    /// <summary>
    /// How often the offer can still be taken; null without a limit. Some offers tell what is left of them and no
    /// limit.
    /// </summary>
    public int? Left =>
        _left >= 0 ? Math.Max(0, _left - _waiting)
        : MaxPurchasePerUser > 0 ? Math.Max(0, MaxPurchasePerUser - PurchasedCount)
        : null;

    public bool IsSoldOut => MaxPurchasePerUser > 0 && Left < 1;

    /// <param name="left">Below 0 when it isn't told.</param>
    public ExchangeShopItemData Tell(int most, int made, int left)
    {
        MaxPurchasePerUser = most;
        _made = Math.Max(0, made);
        _left = left;
        return this;
    }

    /// <summary>Nothing of it was taken yet on the new day.</summary>
    public void FillUp() =>
        Tell(MaxPurchasePerUser, made: 0, left: MaxPurchasePerUser > 0 ? MaxPurchasePerUser : _left);

    /// <summary>
    /// Keeps the numbers of an earlier answer while exchanges wait: the new answer may or may not include them.
    /// </summary>
    public void KeepFrom(ExchangeShopItemData known) => Tell(MaxPurchasePerUser, known._made, known._left);

    /// <summary>Notes how many exchanges are on their way to the server.</summary>
    public void Expect(int waiting) => _waiting = waiting;
}
