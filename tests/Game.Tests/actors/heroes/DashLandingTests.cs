/*
 * Holds the dash key for a warrior on a ten-cell floor with one foe, reads where the ghost stands,
 * then lets go and checks that the ghost goes out and he ends in that cell.
 */
using Engine;
using Xunit;

public sealed class DashLandingTests
{
    /// <summary>Three cells, or up to whoever stands in his way; later past all foes to the wall.</summary>
    [Theory]
    [InlineData(0, 9, 3)]
    [InlineData(0, 3, 2)]
    [InlineData(3, 3, 9)]
    public void Who_charges_a_dash_sees_where_he_will_land(int breakthrough, int foeAt, int landing)
    {
        using GameDriver ground = GameDriver.Start("ground").LayFloor(10, 3);
        PlayerWarrior hero = ground.PutHero<PlayerWarrior>("warrior", breakthrough);
        ground.PutTarget(foeAt);
        ground.KeyDown(Key.D);
        ground.Run(0.9f);
        Figure ghost = ground.FindAll<Figure>().Single(static one => one.Object.Name == "LandingGhost");
        // Read while the key is still down, since letting go puts the ghost out.
        Assert.Equal(landing, ghost.Object.Position.X, 0.1f);
        ground.KeyUp(Key.D);
        ground.Step();
        Assert.False(ghost.IsActive);
        ground.Run(1);
        Assert.Equal(landing, hero.ThisGrid.x);
    }
}
