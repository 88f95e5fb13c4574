using Xunit;

public sealed class CampFactsTests
{
    /// <summary>
    /// The words name the facts that are true, and what is brought along, or "used" if the goods here are used up there.
    /// All others are false.
    /// </summary>
    [Theory]
    [InlineData("goods", "goods board")]
    [InlineData("goods known", "board")]
    [InlineData("goods known run", "goods board blessings")]
    [InlineData("goods run-there", "goods")]
    [InlineData("goods known run-there", "used")]
    [InlineData("", "goods board")] // Used up here, so they go there, too.
    [InlineData("run-there", "")]
    [InlineData("known run", "board blessings")]
    [InlineData("known blessing", "board blessings")]
    [InlineData("known stone-there", "")]
    [InlineData("known stone stone-there", "board")]
    [InlineData("known stone run-there", "")]
    [InlineData("known stone-there run", "board blessings")]
    [InlineData("known stone-there run run-there", "blessings")]
    public void What_lies_ready_here_is_neither_lost_nor_there_twice(string known, string brought)
    {
        var facts = new CampFacts(
            HasGoods: Is("goods"),
            AreGoodsKnown: Is("known"),
            HasNewBlessing: Is("blessing"),
            HasStone: Is("stone"),
            HasStoneThere: Is("stone-there"),
            HadRun: Is("run"),
            HadRunThere: Is("run-there")
        );
        Assert.Equal(
            (
                brought.Contains("goods"),
                brought.Contains("board"),
                brought.Contains("blessings"),
                brought.Contains("used")
            ),
            (facts.BringsGoods, facts.BringsBoard, facts.BringsBlessings, facts.AreGoodsUsedThere)
        );

        bool Is(string word) => known.Split(' ').Contains(word);
    }
}
