/// <summary>One thing on Hazel's counter: a stat, something that is used up, or a blessing. The others are 0.</summary>
public sealed class KarmaOfferSave
{
    public KarmaShopStatType stat;
    public KarmaShopConsumableType consumable;

    /// <summary>How often he had bought such goods when they were laid out, which decides their price.</summary>
    public int purchases;

    /// <summary>The number of the blessing, or one below 0 for any blessing of a tier.</summary>
    public int blessing;
    public bool isSold;
}
