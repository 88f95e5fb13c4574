using System.Numerics;
using Engine;
using Xunit;

public sealed class HitStopTests : IDisposable
{
    readonly HeroGround<PlayerWarrior> _ground = new("warrior");

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void A_blow_holds_the_pose_of_both_for_a_moment_while_the_fight_goes_on()
    {
        Enemy foe = _ground.Foe(1), bystander = _ground.Foe(5);
        Vector2 place = foe.ChildTransform!.LocalPosition; // Every enemy is seen.
        _ground.Hero.PerformAttackAction(_ground.Hero.normalAttack);
        _ground.Driver.StepUntil(() => FigureOf(foe).HeldPose is not null, maxSeconds: 0.3f);
        Assert.NotNull(FigureOf(_ground.Hero).HeldPose);
        Assert.Null(FigureOf(bystander).HeldPose);
        (float blow, double now) = (FigureOf(_ground.Hero).Pose.Time, _ground.Driver.Game.Clock.Time);
        _ground.Driver.Run(0.025f);
        Assert.True(foe.ChildTransform.LocalPosition.X > place.X + 0.1f);
        Assert.True(FigureOf(_ground.Hero).Pose.Time > blow);
        Assert.Equal(0.025, _ground.Driver.Game.Clock.Time - now, 0.001);
        _ground.Driver.Run(0.08f);
        Assert.Null(FigureOf(foe).HeldPose ?? FigureOf(_ground.Hero).HeldPose);
        _ground.Driver.Run(0.3f);
        Assert.Equal((place, _ground[1]), (foe.ChildTransform.LocalPosition, foe.ThisGrid));
    }

    [Theory]
    [InlineData(1, true)]
    [InlineData(0, false)]
    public void Only_what_comes_from_somewhere_hurts_like_a_blow(float way, bool holds)
    {
        Enemy foe = _ground.Foe(1);
        _ground.Hero.HealthSystem!.TakeDamage(new DamageInfo { DamageAmount = 5, Attacker = foe.Object, IncomingDirection = new(way, 0, 0) }); // Every hero has one.
        Assert.Equal((holds, holds), (FigureOf(_ground.Hero).HeldPose is not null, FigureOf(foe).HeldPose is not null));
        _ground.Hero.Object.IsOn = false;
        Assert.Null(FigureOf(foe).HeldPose);
    }

    static Figure FigureOf(Character character) => (Figure)character.Renderer!; // Heroes and enemies are drawn as figures.
}
