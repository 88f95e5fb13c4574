/*
 * Tests of enemies that leave the floor, by flying up or leaping, and of the shadow that stays
 * below them. While an owl has vanished it stands on no cell and can't be hurt, and its return
 * must restore its cell, its collider and its shadow. The shadow is read from what the renderer
 * really draws, through ShadowOf and ShadowWidth.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class VanishingTests : IDisposable
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test case, so no case sees the ground of
    /// another.
    /// </summary>
    readonly GameDriver _ground = GameDriver.Start("ground");

    public void Dispose() => _ground.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_owl_that_has_flown_up_cannot_be_hurt_and_comes_back_even_when_its_cell_is_taken(bool isTaken)
    {
        Player hero = _ground.Put<Player>("warrior", 3, 4);
        Enemy owl = _ground.Put<Enemy>("owl", 6, 4);
        _ground.StepUntil(() => owl.IsVanished, maxSeconds: 8);
        Assert.Null(owl.ThisGrid);
        // Nothing touches it meanwhile.
        owl.ConditionHandler.AddEffect(StatusType.Stun, 0, hero, this);
        owl.HealthSystem.TakeDamage(Fighters.Hit(1000));
        Assert.Equal((false, owl.MaxHp), (owl.ConditionHandler.HasAnyStatus(), owl.CurrentHp));
        // Fills columns 0 to 8 of rows 2 to 6 around both fighters, apart from cells that are
        // taken already. The place that the owl left is then blocked as well.
        if (isTaken)
            for (int x = 0; x < 9; x++)
            for (int y = 2; y < 7; y++)
                if (!_ground[x, y].HasMainObject())
                    _ground.Put(new GridFeature(), x, y);
        int health = hero.CurrentHp;
        // Coming back is the blow itself: at the moment it is no longer vanished, the hero must
        // have lost health.
        _ground.StepUntil(() => !owl.IsVanished, maxSeconds: 4);
        Assert.True(hero.CurrentHp < health);
        Assert.Equal(owl, owl.ThisGrid?.GridEntity);
        // Protection may outlast the landing for a moment, but after a second it must be over.
        _ground.Run(1);
        Assert.False(owl.HealthSystem.IsImmortal);
        Assert.True(owl.Collider.IsOn);
    }

    [Fact]
    public void An_owl_whose_mind_is_switched_off_comes_back_at_once()
    {
        _ground.Put<Player>("warrior", 3, 4);
        Enemy owl = _ground.Put<Enemy>("owl", 6, 4);
        _ground.StepUntil(() => owl.IsVanished, maxSeconds: 8);
        // No step follows, so the return must happen within this call. Otherwise the owl would
        // stay away, with no mind to bring it back.
        owl.aiMachine.OnDisableAI();
        Assert.Equal((false, owl), (owl.IsVanished, owl.ThisGrid?.GridEntity));
    }

    [Fact]
    public void The_shadow_of_an_owl_grows_on_its_target_before_it_strikes()
    {
        Player hero = _ground.Put<Player>("warrior", 3, 4);
        Enemy owl = _ground.Put<Enemy>("owl", 6, 4);
        _ground.StepUntil(() => owl.Object.Position == hero.Object.Position, maxSeconds: 8);
        Assert.Equal(0, ShadowWidth(owl));
        _ground.Run(0.1f);
        float growing = ShadowWidth(owl);
        _ground.Run(0.25f);
        // Between 0.1 s and 0.35 s the shadow must still become clearly wider: 0.9 at most means
        // that it grows by at least a ninth.
        Assert.InRange(growing / ShadowWidth(owl), 0.3f, 0.9f);
        // Back on its cell, its clips move the shadow again.
        _ground.StepUntil(() => owl.Animator.State.name == CharacterAnimID.Appear, maxSeconds: 4);
        _ground.StepUntil(() => owl.Collider.IsOn, maxSeconds: 4);
        // Null means that no size is forced on the shadow any more.
        Assert.Null(((Figure)owl.Renderer).ShadowSize);
    }

    [Fact]
    public void One_that_is_pushed_out_of_its_jump_has_its_usual_shadow()
    {
        Enemy owl = _ground.Put<Enemy>("owl", 3, 4);
        Assert.True(owl.PerformJumpAction(_ground[4, 4], 0.5f, 1));
        _ground.StepUntil(() => ((Figure)owl.Renderer).ShadowSize is not null, maxSeconds: 1);
        // The push comes in the middle of the jump, whose own end is then not reached, so the push
        // must clear the forced shadow size too.
        owl.MoveSystem.PushMoveTo(_ground[4, 3]);
        _ground.Run(0.5f);
        Assert.Equal((_ground[4, 3], null), (owl.ThisGrid, ((Figure)owl.Renderer).ShadowSize));
    }

    [Fact]
    public void However_high_a_large_enemy_leaps_its_shadow_stays_on_the_ground()
    {
        Enemy king = _ground.Put<Enemy>("king-slime", 4, 4);
        float below = ShadowOf(king).Y;
        // The picture goes up by 20 and lift tells the renderer the same number, so the shadow
        // must be drawn that much lower and end where it was.
        king.ChildTransform.LocalPosition += new Vector2(0, 20);
        ((Figure)king.Renderer).lift = 20;
        Assert.Equal(below, ShadowOf(king).Y, 0.01f);
    }

    /// <summary>
    /// Drops the sign, so that only the width counts.
    /// </summary>
    static float ShadowWidth(Enemy enemy) => MathF.Abs(ShadowOf(enemy).RightX);

    /// <summary>It is drawn first, below all the rest.</summary>
    static SpriteRecord ShadowOf(Enemy enemy)
    {
        var drawn = new SpriteList();
        enemy.Renderer.Draw(drawn, new View(enemy.Object.Position, 100));
        return drawn.Sprites[0];
    }
}
