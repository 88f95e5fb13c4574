/// <summary>What lies on Hazel's counter, and what was bought there since the hero has come home.</summary>
public sealed class KarmaCounterSave
{
    public List<KarmaOfferSave> offers = [];
    public bool wasRerolled;

    /// <summary>Each purchase of something that is used up, since the next one of its kind may cost more.</summary>
    public List<KarmaShopConsumableType> purchases = [];

    /// <summary>Only one ticket is sold after each homecoming, however often the counter is laid anew.</summary>
    public bool isTicketSold;
}
