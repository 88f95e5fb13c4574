/*
 * Checks that a blow freezes the picture of striker and struck for a moment, while clock,
 * animation and cells go on beneath it. HeldPose is the frozen pose and null when nothing is held.
 * The floor and the hero are set up in the constructor, anew for each test, and Dispose ends the
 * game.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class HitStopTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(8, 3);
    readonly PlayerWarrior _hero;

    public HitStopTests() => _hero = _ground.PutHero<PlayerWarrior>("warrior");

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void A_blow_holds_the_pose_of_both_for_a_moment_while_the_fight_goes_on()
    {
        Enemy foe = _ground.PutTarget(1),
            bystander = _ground.PutTarget(5);
        Vector2 place = foe.ChildTransform.LocalPosition;
        _hero.PerformAttackAction(_hero.normalAttack);
        _ground.StepUntil(() => FigureOf(foe).HeldPose is not null, maxSeconds: 0.3f);
        Assert.NotNull(FigureOf(_hero).HeldPose);
        Assert.Null(FigureOf(bystander).HeldPose);
        (float blow, double now) = (FigureOf(_hero).Pose.Time, _ground.Game.Clock.Time);
        _ground.Run(0.025f);
        // The body is pushed aside although its pose is held; its cell stays the same, as the end
        // of the test shows.
        Assert.True(foe.ChildTransform.LocalPosition.X > place.X + 0.1f);
        // The hero's own pose moves on behind the held one, so the hold doesn't delay his blow.
        Assert.True(FigureOf(_hero).Pose.Time > blow);
        Assert.Equal(0.025, _ground.Game.Clock.Time - now, 0.001);
        _ground.Run(0.08f);
        // This is null just when neither of the two is held.
        Assert.Null(FigureOf(foe).HeldPose ?? FigureOf(_hero).HeldPose);
        _ground.Run(0.3f);
        Assert.Equal((place, _ground[1, 1]), (foe.ChildTransform.LocalPosition, foe.ThisGrid));
    }

    [Theory]
    [InlineData(1, true)]
    [InlineData(0, false)]
    public void Only_what_comes_from_somewhere_hurts_like_a_blow(float way, bool holds)
    {
        Enemy foe = _ground.PutTarget(1);
        _hero.HealthSystem.TakeDamage(
            new DamageInfo
            {
                DamageAmount = 5,
                Attacker = foe.Object,
                IncomingDirection = new(way, 0, 0),
            }
        );
        Assert.Equal((holds, holds), (FigureOf(_hero).HeldPose is not null, FigureOf(foe).HeldPose is not null));
        // Switching the hero off must free the other one at once, without a further step.
        _hero.Object.IsOn = false;
        Assert.Null(FigureOf(foe).HeldPose);
    }

    static Figure FigureOf(Character character) => (Figure)character.Renderer;
}
