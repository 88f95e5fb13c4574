using System.Numerics;
using Engine;
using Xunit;

public sealed class HitShakeTests
{
    [Fact]
    public void The_camera_shakes_when_a_hero_is_hurt()
    {
        using var ground = new HeroGround<Player>("warrior");
        var eye = new SceneObject("Camera");
        Camera camera = eye.Add(new Camera { heightInCells = 12 });
        eye.Add(new CameraController());
        ground.Hero.HealthSystem!.TakeDamage(new() { DamageAmount = 1 }); // Every hero has one.
        ground.Driver.Run(0.1f);
        Assert.NotEqual(Vector2.Zero, camera.Shift);
        ground.Driver.Run(0.4f);
        Assert.Equal(Vector2.Zero, camera.Shift);
    }
}
