/*
 * Checks what a pot drops and when. The loot follows from the run and the cell, so Break can smash
 * pot after pot at the same place and compare the names of what falls out. The other tests cover
 * the cases without loot, the path from a hero's blow to the picked-up gold, the signal of the
 * lesson box, and loot left behind in a room.
 */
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
        // The place and the run stay the same, so the same names must come out in the same order.
        for (int i = 0; i < 3; i++)
            Assert.Equal(first, Break());
        HashSet<string> others = [];
        for (int run = 0; run < 20; run++)
        {
            // A new run id alone must be able to change the loot. Chance repeats are allowed, so
            // three different results in twenty are enough.
            _driver.Find<SaveLoadDataManager>().ActiveRun.runId = $"run {run}";
            others.Add(Break());
        }
        Assert.InRange(others.Count, 3, 20);
    }

    [Fact]
    public void Nothing_drops_in_the_camp_or_while_the_room_goes()
    {
        // The scope stands for a room being taken down; the camp is tried after it, because that
        // state stays set.
        using (GridFeature.BeginTeardownBreakScope())
            Assert.Equal("", Break());
        _driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
        Assert.Equal("", Break());
    }

    [Fact]
    public void A_hero_breaks_it_with_a_blow_and_the_gold_comes_to_him()
    {
        List<string?> heard = _driver.Listen();
        _driver.Put<Player>("warrior", 3, 4);
        _driver.Put<Pot>("golden-pot", 4, 4);
        _driver.Press(Key.D);
        _driver.Run(0.5f);
        ItemEntity loot = _driver.Find<ItemEntity>();
        Assert.Equal(new(4, 4), loot.GridPosition);
        _driver.StepUntil(() => !loot.IsActive, maxSeconds: 1.5f);
        // Assert.Subset takes the larger set first: all three sounds must be among those heard,
        // and others may be.
        Assert.Subset(
            heard.ToHashSet(),
            new HashSet<string?> { "World_Pot_Break", "Item_Coin_Drop", "Item_Coin_Pickup" }
        );
    }

    [Fact]
    public void The_box_of_a_lesson_tells_once_that_it_was_broken()
    {
        List<string> told = [];
        _driver.Manager<TutorialManager>().OnTutorialSignal += told.Add;
        BoxTutoBreak box = _driver.Put<BoxTutoBreak>("lesson-box", 3, 0);
        box.TakeDamage(default);
        // The hit has already broken the box, so this second break must send no further signal.
        box.BreakObstacle();
        Assert.Equal(["BoxTutoBreak"], told);
    }

    [Fact]
    public void What_nobody_took_goes_with_the_room()
    {
        RoomController room = _driver.MakeRoom(RoomType.Combat);
        // The pot is made as a child of the room, so its loot can be tied to that room and go when
        // it is left.
        Pot pot = _driver.Content.Get<Template>("golden-pot").Copy(room.Object, new(3, 0)).Get<Pot>();
        pot.Initialize(_driver[3, 0]);
        pot.TakeDamage(default);
        Assert.NotEmpty(_driver[3, 0].GridCovers);
        room.DeactivateRoom();
        Assert.Empty(_driver[3, 0].GridCovers);
    }

    /// <summary>Breaks a pot and takes away what it held.</summary>
    /// <returns>The names of that.</returns>
    string Break()
    {
        Grid cell = _driver[3, 0];
        Pot pot = _driver.Put<Pot>("golden-pot", 3, 0);
        pot.TakeDamage(default);
        Assert.False(pot.IsAlive);
        // Copied into an array first, because returning an item takes it off the cell's covers.
        ItemEntity[] dropped = [.. cell.GridCovers.OfType<ItemEntity>()];
        string names = string.Join(' ', dropped.Select(item => item.thisItemData.Name));
        // The cell has to be empty again, or the next Break would count this loot as its own.
        foreach (ItemEntity item in dropped)
            Pool.Return(item.Object);
        Assert.Empty(cell.GridCovers);
        return names;
    }
}
