using Engine;
using Xunit;

public sealed class SummonOddsTests
{
    [Fact]
    public void Each_wrong_count_of_draws_is_told_by_its_own_name()
    {
        using var folder = new PlantedContent();
        Content content = folder.With("odds/summons.json", """{ "sureAfter": 1, "choiceAfter": 0 }""").Read();
        Assert.Equal(
            ["odds/summons.json:1: choiceAfter: expected choiceAfter > 0, found 0"],
            content.Mistakes.Select(mistake => mistake.ToString()).Where(text => text.Contains("After"))
        );
    }
}
