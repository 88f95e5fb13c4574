/*
 * Plants one karma shop catalogue as JSON, reads it back with a ContentReader and checks either
 * the typed catalogue or the mistake that the reader reports. Both tests go through Read, which
 * has to write the file before the reader looks at the folder. xUnit makes a new instance for each
 * case, so no case sees the catalogue of another.
 */
using Engine;
using Xunit;

public sealed class KarmaShopCatalogTests : IDisposable
{
    readonly PlantedContent _folder = new();

    public void Dispose() => _folder.Dispose();

    /// <param name="isChecked">The content was found to be right at an earlier start, and isn't checked again.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_older_record_says_the_same_in_other_words(bool isChecked)
    {
        Content content = Read(
            """
            { "statUpgrades": [{ "legacyId": "attack", "maxLevel": 4, "legacyBaseCost": 10, "legacyLinearStep": -4,
                "legacyPerLevelPercent": 0.05 }],
              "consumables": [{ "legacyId": "key" }] }
            """,
            isChecked
        );
        // The four costs start at 10 and change by -4: 10, 6, 2, and then 0, since -2 is held at
        // zero. Two levels of 0.05 give the value 0.1.
        KarmaShopCatalog catalog = content.All<KarmaShopCatalog>().Single();
        StatShopEntry sold = catalog.statUpgrades.Single();
        Assert.Equal(
            (KarmaShopStatType.Attack, "10 6 2 0", 0.1f, KarmaShopConsumableType.Key),
            (sold.type, string.Join(" ", sold.levelCosts), sold.ValueAt(2), catalog.consumables.Single().type)
        );
    }

    [Fact]
    public void A_price_below_zero_is_told_where_it_stands()
    {
        Content content = Read(
            """
            { "blessUnlocks": [{ "levelCosts": [
              2,
              -1] }] }
            """,
            isChecked: false
        );
        ContentMistake mistake = Assert.Single(content.Mistakes);
        Assert.Equal((3, "levelCosts: expected prices of at least 0, found -1"), (mistake.Line, mistake.Text));
    }

    Content Read(string catalog, bool isChecked)
    {
        _folder.With("karma/shop/hazel.json", catalog);
        return new ContentReader(
            _folder.FullPath,
            [typeof(KarmaShopCatalog).Assembly, typeof(Component).Assembly, typeof(ContentRecord).Assembly]
        )
        {
            IsChecked = Task.FromResult(isChecked),
        }.Read();
    }
}
