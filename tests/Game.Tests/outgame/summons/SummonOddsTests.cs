using Engine;
using Xunit;

public sealed class SummonOddsTests
{
    [Fact]
    public void Each_wrong_number_is_told_by_its_own_name_and_line()
    {
        using var folder = new PlantedContent();
        Content content = folder
            .With(
                "odds/summons.json",
                """
                {
                  "sureAfter": 1, "choiceAfter": 0,
                  "equipment": { "of100": { "Common": 100 }, "sRank": 3 },
                  "freeBox": {
                    "equipment": { "of100": { "Common": 98 } }
                  },
                  "choice": { "sets": [[1]] }, "fragments": { "1": 100 }
                }
                """
            )
            .Read();
        Assert.Equal(
            [
                "odds/summons.json:2: choiceAfter: expected choiceAfter > 0, found 0",
                "odds/summons.json:3: sRank: expected sRank <= of100.GetValueOrDefault(ItemRarity.Unique), found 3",
                "odds/summons.json:5: of100: expected Math.Abs(sum - 100) < 1e-6, found 98",
            ],
            content.Mistakes.Select(static mistake => $"{mistake}").Order(StringComparer.Ordinal)
        );
    }
}
