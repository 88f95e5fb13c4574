/*
 * Checks for every place, at three room sizes, that all cells outside the room count as mass and
 * none inside do.
 */
using Engine;
using Xunit;

public sealed class RoomSurroundingsTests
{
    [Theory]
    [InlineData(1, 1)]
    [InlineData(9, 12)]
    [InlineData(16, 7)]
    public void Walls_keep_every_neighbour_of_every_place_apart_from_the_room(int columns, int rows)
    {
        using var driver = GameDriver.Start("scene-places");
        foreach (PlaceLook place in Game.Of<Content>().All<PlaceLook>())
        {
            var around = new RoomSurroundings(new RoomShape(columns, rows), place.neighbours);
            // Looks two cells beyond each edge, corners included, so a neighbour laid too close
            // would show as a gap.
            for (int x = -2; x < columns + 2; x++)
            for (int y = -2; y < rows + 2; y++)
                Assert.Equal(x < 0 || y < 0 || x >= columns || y >= rows, around.IsMass(x, y));
            Assert.Equal(place.neighbours.Length > 0, around.Neighbours.Count > 0);
        }
    }
}
