/// <summary>What every store sells under the same names, whatever else it has.</summary>
public static class FixedProducts
{
    public const string SkinTickets = "fashion_ticket_12",
        AdRemoval = "ad_removal_permanent";
    public const int SkinTicketCount = 12;

    /// <summary>How many times its star gems the first pack of each size gives.</summary>
    public const int FirstPackTimes = 2;

    public static readonly IReadOnlyList<FixedStarGemSkuDefinition> StarGems =
    [
        new("shinecrystal_20", 20),
        new("shinecrystal_120", 120),
        new("shinecrystal_600", 600),
        new("shinecrystal_1200", 1200),
        new("shinecrystal_2000", 2000),
        new("shinecrystal_5000", 5000),
    ];

    /// <summary>Null for what is no pack of star gems.</summary>
    public static int? StarGemsOf(string product)
    {
        foreach (FixedStarGemSkuDefinition pack in StarGems)
            if (pack.ProductId == product)
                return pack.Amount;
        return null;
    }
}

public sealed record FixedStarGemSkuDefinition(string ProductId, int Amount);
