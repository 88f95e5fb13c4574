/*
 * Hurts a hero by a single point and checks that the camera is shifted 0.1 s later and exactly
 * back after 0.5 s.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class HitShakeTests
{
    [Fact]
    public void The_camera_shakes_when_a_hero_is_hurt()
    {
        using GameDriver ground = GameDriver.Start("ground").LayFloor(8, 3);
        Camera camera = ground.Find<Camera>();
        ground.PutHero<Player>("warrior").HealthSystem.TakeDamage(Fighters.Hit(1));
        ground.Run(0.1f);
        Assert.NotEqual(Vector2.Zero, camera.Shift);
        ground.Run(0.4f);
        Assert.Equal(Vector2.Zero, camera.Shift);
    }
}
