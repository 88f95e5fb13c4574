/*
 * Pins how any vector snaps to one of four sides and how that side becomes a Z rotation, counted
 * from up as 0 with left at 90.
 */
using System.Numerics;
using Xunit;

public sealed class BlessingCardinalDirectionTests
{
    [Theory]
    [InlineData(0.5f, -0.5f, Direction.Right, -90)]
    [InlineData(-0.5f, 0.5f, Direction.Left, 90)]
    [InlineData(0.00005f, 0, Direction.Right, -90)]
    [InlineData(0, -2, Direction.Down, -180)]
    [InlineData(0.2f, 0.9f, Direction.Up, 0)]
    public void Any_way_becomes_one_of_four(float x, float y, Direction side, float angle)
    {
        Vector2 snapped = BlessingCardinalDirection.SnapToCardinal(new Vector2(x, y));
        // On a tie such as (0.5, -0.5) the horizontal side wins, and even 0.00005 counts as a
        // direction.
        Assert.Equal(side, BlessingCardinalDirection.ToDirection(new(x, y)));
        Assert.Equal(angle, BlessingCardinalDirection.GetZRotationForCardinal(snapped), 3);
        Assert.Equal(angle + 270 - 30, BlessingCardinalDirection.GetZRotationForLeftFacingFx(snapped, 30), 3);
    }
}
