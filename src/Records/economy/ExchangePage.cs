/// <summary>What can be had in exchange for one kind of item.</summary>
[Folder("exchange")]
public sealed class ExchangePage : ContentRecord, IChecked
{
    public const string UniversalFragments = "universal_fragment_shop",
        EventCoins = "event_coin_shop";

    static readonly IReadOnlyList<string> _shopTypes = [UniversalFragments, EventCoins];

    /// <summary>By it the game knows where to show the page. One of any other type would have no tab.</summary>
    public string shopType = "";
    public int displayOrder;

    /// <summary>When it is open; left out, always.</summary>
    public Round? round;

    /// <summary>False while nobody can earn what is paid with.</summary>
    public bool isReady = true;
    public ItemIDType paidWith;
    public List<ExchangeOffer> offers = [];

    public void Check(ContentCheck check)
    {
        check.That(_shopTypes.Contains(shopType), shopType, expected: string.Join(" or ", _shopTypes));
        if (round is { } days)
            check.That(days.IsPossible, days.last, name: nameof(round));
        foreach (ExchangeOffer offer in offers)
        {
            check.That(offer.price > 0, offer.price, name: nameof(offers));
            check.That(
                offer.aDay > 0 && (long)offer.price * offer.aDay <= int.MaxValue,
                offer.aDay,
                name: nameof(offers)
            );
            check.That(
                offer.aRound >= 0
                    && (long)offer.price * offer.aRound <= int.MaxValue
                    && (offer.aRound == 0 || round is not null),
                offer.aRound,
                name: nameof(offers)
            );
        }
    }
}

public sealed class ExchangeOffer
{
    /// <summary>No other offer of any page has it.</summary>
    public string id = "";
    public int price = 1;
    public Gift gift = new();
    public int aDay = 1;

    /// <summary>
    /// How often until the page closes, on whatever days. 0 for an offer with a limit for each day instead.
    /// </summary>
    public int aRound;
}
