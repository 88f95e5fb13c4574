using Engine;
using Xunit;

public sealed class PotTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start();
    readonly Grid _cell = GridRepository.Instance!.GetGridAt(3, 0)!; // Free in the plan of the playground.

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
        Pot pot = _driver.Content.Get<Template>("golden-pot").Copy(null, new(_cell.x, _cell.y)).Get<Pot>()!; // Its file says so.
        Assert.True(pot.Initialize(_cell));
        pot.TakeDamage(default);
        Assert.False(pot.IsAlive);
        ItemEntity[] dropped = [.. _cell.GridCovers.OfType<ItemEntity>()];
        string names = string.Join(' ', dropped.Select(item => item.thisItemData!.Name)); // Just dropped.
        foreach (ItemEntity item in dropped) Pool.Return(item.Object);
        Assert.Empty(_cell.GridCovers);
        return names;
    }
}
