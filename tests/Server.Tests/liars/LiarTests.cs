using Xunit;

public sealed class LiarTests
{
    /// <summary>The whole month takes longer: `Soak --liar 30`.</summary>
    [Fact]
    public async Task Who_lies_for_a_day_owns_nothing_that_an_honest_player_could_not()
    {
        (List<string> wrong, int runs, int lies) = await Month.Play(OneAccount.Content, days: 1, lies: 10, seed: 1);
        Assert.Empty(wrong);
        Assert.True(runs > 50 && lies > 500);
    }
}
