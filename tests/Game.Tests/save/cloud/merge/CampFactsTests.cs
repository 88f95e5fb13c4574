using Xunit;

public sealed class CampFactsTests
{
    /// <summary>New goods count before all others, and what is used up on either device doesn't come back.</summary>
    [Theory]
    [InlineData(Goods.New, Goods.New, true)]
    [InlineData(Goods.New, Goods.Shared, true)]
    [InlineData(Goods.New, Goods.None, true)]
    [InlineData(Goods.Shared, Goods.New, false)]
    [InlineData(Goods.Shared, Goods.None, false)]
    [InlineData(Goods.None, Goods.New, false)]
    [InlineData(Goods.None, Goods.Shared, true)]
    public void Goods_lie_ready_until_a_run_on_either_device(Goods here, Goods there, bool areFromHere) =>
        Assert.Equal(
            areFromHere,
            new CampFacts(new(here, false, false, false), new(there, false, false, false)).AreGoodsFromHere
        );

    /// <summary>The words name what has happened on that device since they last knew of each other.</summary>
    [Theory]
    [InlineData("", "", true)]
    [InlineData("", "stone", false)]
    [InlineData("stone", "stone", true)]
    [InlineData("stone", "run", false)]
    [InlineData("run", "stone", true)]
    [InlineData("run", "stone run", false)]
    public void The_board_comes_from_the_device_with_the_newer_run(string here, string there, bool isFromHere) =>
        Assert.Equal(isFromHere, new CampFacts(Side(here), Side(there)).IsBoardFromHere);

    static CampSide Side(string facts) =>
        new(Goods.None, false, HasStone: facts.Contains("stone"), HadRun: facts.Contains("run"));
}
