/*
 * Checks path finding on a 5 by 5 floor that is fresh for each case, because xUnit builds a new
 * instance of the class per case and disposes it afterwards. Tests put walls and walkers on the
 * floor, ask for a way through the helper at the end and compare it as text, two digits per cell
 * with x before y. Where a test needs its own limit, or only asks whether an area fits, it calls
 * the path finder directly.
 */
using Xunit;

public sealed class AStarPathfinderTests : IDisposable
{
    const int Limit = 1000;

    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void A_path_leads_around_walls_and_may_end_on_its_target()
    {
        Dummy foe = _ground.Put(new Dummy(), 0, 0),
            hero = _ground.Put(new Dummy(), 2, 0);
        _ground.Put(new GridFeature(), 1, 0);
        _ground.Put(new GridFeature(), 1, 1);
        // The hero stands on 20, so a taken cell is still accepted as the goal; 10 and 11 are
        // walled, which forces the way over 12.
        Assert.Equal("00 01 02 12 22 21 20", Path(foe, _ground[2, 0]));
        Assert.Equal("00", Path(foe, _ground[0, 0]));

        // Somebody else is about to step into the only way.
        for (int y = 3; y < 5; y++)
            _ground.Put(new GridFeature(), 1, y);
        // With 13 and 14 walled too, column 1 is open only at 12, so the hero's reservation alone
        // decides between no path and a path.
        Assert.True(_ground[1, 2].Reserve(hero));
        Assert.Null(Path(foe, _ground[2, 0]));
        _ground[1, 2].ReleaseReservation(hero);
        Assert.NotNull(Path(foe, _ground[2, 0]));
    }

    [Fact]
    public void Equally_long_paths_are_chosen_the_same_way_each_time()
    {
        Dummy foe = _ground.Put(new Dummy(), 1, 1);
        // Six shortest ways lead from 11 to 33; the text pins the one that goes up first and then
        // right.
        for (int i = 0; i < 3; i++)
            Assert.Equal("11 12 13 23 33", Path(foe, _ground[3, 3]));
    }

    [Theory]
    [InlineData(1, true)]
    [InlineData(2, false)]
    public void Big_ones_do_not_fit_through_narrow_gaps(int size, bool fits)
    {
        // Leaves one gap in column 2, a single cell high, at 22.
        for (int y = 0; y < 5; y++)
            if (y != 2)
                _ground.Put(new GridFeature(), 2, y);
        var foe = new Dummy();
        foe.data.gridSize = new(size, size);
        _ground.Put(foe, 0, 0);
        Assert.Equal(fits, Path(foe, _ground[4, 2]) is not null);
    }

    [Theory]
    [InlineData(1, true, true, true)]
    [InlineData(2, true, false, true)]
    [InlineData(3, false, false, true)]
    public void A_footprint_reaches_up_and_to_the_right_first(
        int size,
        bool atLowerLeft,
        bool atUpperRight,
        bool inTheMiddle
    )
    {
        var foe = new Dummy();
        _ground.Put(foe, 2, 2);
        bool Fits(int x, int y) =>
            AStarPathfinder.IsAreaPassable(_ground[x, y], new(size, size), MovementType.Ground, foe);
        // Size 2 fits at 00 but would leave the floor at 44; size 3 spreads to both sides and fits
        // only in the middle. The foe is passed along because it stands on 22 itself.
        Assert.Equal((atLowerLeft, atUpperRight, inTheMiddle), (Fits(0, 0), Fits(4, 4), Fits(2, 2)));
    }

    [Theory]
    [InlineData(-1, 0, false)]
    [InlineData(0, 0, true)]
    [InlineData(0, 1, false)]
    [InlineData(1, 1, true)]
    public void The_limit_counts_cells_looked_at(int limit, int steps, bool isFound)
    {
        Dummy foe = _ground.Put(new Dummy(), 0, 0);
        // Limit 0 still finds the start cell, one step needs limit 1, and -1 finds not even the
        // start.
        Assert.Equal(
            isFound,
            AStarPathfinder.FindPath(_ground[0, 0], _ground[0, steps], MovementType.Ground, foe, limit) is not null
        );
    }

    string? Path(Character foe, Grid to) =>
        foe.ThisGrid is { } from && AStarPathfinder.FindPath(from, to, MovementType.Ground, foe, Limit) is { } path
            ? string.Join(' ', path.Select(cell => $"{cell.x}{cell.y}"))
            : null;
}
