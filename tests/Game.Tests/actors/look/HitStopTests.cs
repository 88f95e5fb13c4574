using System.Numerics;
using Engine;
using Xunit;

public sealed class HitStopTests : IDisposable
{
    readonly HeroGround<PlayerWarrior> _ground = new("warrior");

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void A_blow_holds_time_still_for_a_moment_and_pushes_the_picture_of_its_target()
    {
        Enemy foe = _ground.Foe(1);
        Vector2 place = foe.ChildTransform!.LocalPosition; // Every enemy is seen.
        _ground.Hero.PerformAttackAction(_ground.Hero.normalAttack);
        _ground.Driver.StepUntil(() => _ground.Driver.Game.Clock.Scale < 1, maxSeconds: 0.3f);
        Assert.NotEqual(0, _ground.Driver.Game.Clock.Scale);
        _ground.Driver.Run(0.02f);
        Assert.True(foe.ChildTransform.LocalPosition.X > place.X + 0.1f);
        _ground.Driver.Run(0.08f);
        Assert.Equal(1, _ground.Driver.Game.Clock.Scale);
        _ground.Driver.Run(0.3f);
        Assert.Equal((place, _ground[1]), (foe.ChildTransform.LocalPosition, foe.ThisGrid));
    }

    [Theory]
    [InlineData(1, true)]
    [InlineData(0, false)]
    public void Only_what_comes_from_somewhere_hurts_like_a_blow(float way, bool stops)
    {
        _ground.Hero.HealthSystem!.TakeDamage(new DamageInfo { DamageAmount = 5, IncomingDirection = new(way, 0, 0) }); // Every hero has one.
        Assert.Equal(stops, _ground.Driver.Game.Clock.Scale < 1);
        _ground.Hero.Object.IsOn = false;
        Assert.Equal(1, _ground.Driver.Game.Clock.Scale);
    }
}
