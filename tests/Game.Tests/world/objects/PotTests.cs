using Engine;
using Xunit;

public sealed class PotTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_same_pot_holds_the_same_in_the_same_run()
    {
        string first = Break();
        Assert.NotEqual("", first);
        for (int i = 0; i < 3; i++) Assert.Equal(first, Break());
        HashSet<string> others = [];
        for (int run = 0; run < 20; run++)
        {
            _driver.Find<SaveLoadDataManager>().ActiveRun.runId = $"run {run}";
            others.Add(Break());
        }
        Assert.InRange(others.Count, 3, 20);
    }

    [Fact]
    public void Nothing_drops_in_the_camp_or_while_the_room_goes()
    {
        using (GridFeature.BeginTeardownBreakScope()) Assert.Equal("", Break());
        _driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
        Assert.Equal("", Break());
    }

    /// <summary>What lies there then, by name.</summary>
    string Break()
    {
        Grid cell = _driver[3, 0];
        Pot pot = _driver.Put<Pot>("golden-pot", 3, 0);
        pot.TakeDamage(default);
        Assert.False(pot.IsAlive);
        ItemEntity[] dropped = [.. cell.GridCovers.OfType<ItemEntity>()];
        string names = string.Join(' ', dropped.Select(item => item.thisItemData!.Name)); // Just dropped.
        foreach (ItemEntity item in dropped) Pool.Return(item.Object);
        Assert.Empty(cell.GridCovers);
        return names;
    }
}
