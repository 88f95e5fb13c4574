/// <summary>What every store sells under the same names, whatever else it has.</summary>
public static class FixedProducts
{
    public const string AdRemoval = "ad_removal_permanent",
        SkinTickets = "fashion_ticket_12";

    /// <summary>How many times its star gems the first pack of each size gives.</summary>
    public const int FirstPackTimes = 2;

    public static readonly IReadOnlyList<FixedPack> Packs =
    [
        new("shinecrystal_20", ItemIDType.StarGem, 20),
        new("shinecrystal_120", ItemIDType.StarGem, 120),
        new("shinecrystal_600", ItemIDType.StarGem, 600),
        new("shinecrystal_1200", ItemIDType.StarGem, 1200),
        new("shinecrystal_2000", ItemIDType.StarGem, 2000),
        new("shinecrystal_5000", ItemIDType.StarGem, 5000),
        new(SkinTickets, ItemIDType.SkinTicket, 12),
    ];

    public static FixedPack? Find(string product) => Packs.FirstOrDefault(pack => pack.Product == product);
}

/// <param name="Product">Its name in the stores.</param>
public sealed record FixedPack(string Product, ItemIDType Item, int Count)
{
    /// <summary>Such a pack gives more when it is bought for the first time.</summary>
    public bool HasBonus => Item == ItemIDType.StarGem;
}
