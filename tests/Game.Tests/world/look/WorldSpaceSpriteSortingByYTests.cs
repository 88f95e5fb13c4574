/*
 * Checks that a freely placed sprite gets the same draw order as things standing on the row
 * nearest to it.
 */
using Engine;
using Xunit;

public sealed class WorldSpaceSpriteSortingByYTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    public void Dispose() => _ground.Dispose();

    [Theory]
    [InlineData(2.5f, 2)]
    [InlineData(3.5f, 4)]
    [InlineData(-0.4f, 0)]
    public void Free_things_sort_among_those_on_cells(float y, int row)
    {
        var sprite = new Sprite { order = 3 };
        WorldSpaceSpriteSortingByY sorting = _ground.Make(
            new WorldSpaceSpriteSortingByY { sortLayer = SortingOrder.Player },
            sprite
        );
        sorting.Object.Position = new(0, y);
        _ground.Game.Step();
        // The sprite's own order, 3, stays as an offset on the row's. Halves go to the even row:
        // 2.5 to 2, 3.5 to 4.
        Assert.Equal(3 + SortingOrder.Player.InRow(row), sprite.order);
    }
}
