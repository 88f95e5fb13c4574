/*
 * Checks how colour, drawing order, damage numbers and sparks change when foes crowd around the
 * hero. Surround places up to seven foes next to him. Three of them are no crowd and seven are
 * one, so the same steps run with both counts and must differ only there. The look changes after a
 * delay, so the tests let time run before they compare.
 */
using Engine;
using Xunit;

public sealed class PlayerCrowdTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly Player _hero;

    public PlayerCrowdTests() => _hero = _driver.Put<Player>("warrior", 4, 4);

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(3, false)]
    [InlineData(7, true)]
    public void In_a_crowd_the_hero_and_whoever_strikes_stand_out(int foes, bool isCrowd)
    {
        // The striker stands in row 5 and the other foe in row 4. Lower rows are normally drawn in
        // front, so a striker seen before the other proves the crowd's own order.
        Enemy[] all = Surround(foes);
        (Enemy striker, Enemy below) = (all[0], all[1]);
        // This tint is what marks the foe as striking here; it makes no real attack.
        striker.SetLightingColorInstant(new Color(1, 0, 0));
        // Nobody flickers when foes come near only for a moment.
        _driver.Run(0.1f);
        Assert.All(all, foe => Assert.InRange(foe.Renderer.dye.R, 0.95f, 1));
        _driver.Run(0.5f);
        Assert.Equal(Color.White, striker.Renderer.dye);
        Assert.All(all[1..], idle => Assert.Equal(isCrowd, idle.Renderer.dye != Color.White));
        Assert.Equal(isCrowd, striker.Renderer.order > below.Renderer.order);
        Assert.Equal(isCrowd, all.All(foe => foe.Renderer.order < _hero.Renderer.order));

        // Far from the foes the crowd is over, so colours return to white and the order follows
        // from the row alone: 0 for him, 5 for the striker.
        _hero.TeleportToGrid(_driver[8, 0]);
        _driver.Run(1);
        Assert.All(all, foe => Assert.Equal(Color.White, foe.Renderer.dye));
        Assert.Equal(SortingOrder.Player.InRow(0), _hero.Renderer.order);
        Assert.Equal(SortingOrder.Enemy.InRow(5), striker.Renderer.order);
    }

    [Fact]
    public void In_red_the_hero_is_seen_before_a_foe_below_him()
    {
        Enemy foe = _driver.Put<Enemy>("shadow", 4, 3);
        _driver.Run(0.1f);
        Assert.False(IsInFront());
        // The area fills in 0.5 s. He is in front after 0.1 s and no longer after 0.6 s, when it
        // is over.
        DangerArea.Show(_driver[4, 4], fillSeconds: 0.5f);
        _driver.Run(0.1f);
        Assert.True(IsInFront());
        _driver.Run(0.5f);
        Assert.False(IsInFront());

        bool IsInFront() => _hero.Renderer.order > foe.Renderer.order;
    }

    [Fact]
    public void Whoever_has_risen_to_fight_for_the_hero_belongs_to_no_crowd()
    {
        Enemy[] all = Surround(7);
        all[0].IsDisciple = true;
        _driver.Run(0.5f);
        Assert.Equal([all[0]], all.Where(static foe => foe.Renderer.dye == Color.White));
        // Four of the seven now fight for him. The three that are left are too few for a crowd, so
        // they brighten too.
        foreach (Enemy foe in all[1..4])
            foe.IsDisciple = true;
        _driver.Run(1);
        Assert.All(all, static foe => Assert.Equal(Color.White, foe.Renderer.dye));
    }

    /// <summary>It has lived before: whatever the pool gives back begins anew.</summary>
    [Fact]
    public void Nobody_overlooks_a_boss_in_a_crowd()
    {
        Enemy boss = _driver.Put<Enemy>("king-slime", 4, 7);
        // The cell is freed before the body goes back to the pool, so the second boss can take the
        // same place.
        boss.GridClear();
        Pool.Return(boss.Object);
        boss = _driver.Put<Enemy>("king-slime", 4, 7);
        boss.SetAIEnabled(false);
        Surround(7);
        _driver.Run(0.5f);
        Assert.Equal(Color.White, boss.Renderer.dye);
    }

    [Theory]
    [InlineData(3, "poison", 0.7f)]
    [InlineData(7, "poison", 0.42f)]
    [InlineData(7, "blow", 0.7f)]
    [InlineData(7, "parry", 0.7f)]
    public void In_a_crowd_only_his_own_blows_have_large_numbers(int foes, string by, float size)
    {
        Enemy hit = Surround(foes)[0];
        _driver.Run(0.1f);
        // Poison has no attack data, which is how the game tells it from his own blows. In a crowd
        // its number shrinks from 0.7 to 0.42, which is 0.6 of the size.
        AttackData? attack =
            by == "blow" ? _hero.normalAttack
            : by == "parry" ? ((PlayerWarrior)_hero).breakthrough5ParryAttack
            : null;
        hit.HealthSystem.TakeDamage(new() { DamageAmount = 5, AttackData = attack });
        _driver.Run(0.4f);
        Assert.Equal(size, Assert.Single(_driver.FindAll<DamageNumberView>()).Object.LocalScale.X, 0.001f);
    }

    /// <param name="up">Whom he hits, in rows above his own.</param>
    [Theory]
    [InlineData(2, 0, "Hit")]
    [InlineData(2, 1, "SmallHit")]
    [InlineData(2, 3, "Hit")]
    [InlineData(7, 0, "SmallHit")]
    public void Sparks_cover_nobody_in_a_crowd_or_right_behind_the_hero(int around, int up, string sparks)
    {
        Surround(around);
        // The extra foe stands in his own column. One row up it is right behind him and gets small
        // sparks; three rows up it is clear of him and gets the usual ones.
        if (up > 0)
            _driver.Put<Enemy>("patient-foe", 4, 4 + up);
        _driver.Run(0.5f);
        _hero.AttackSystem.GenerateAttackTrigger(
            _hero.normalAttack!, // Each hero has one.
            new(up == 0 ? 3 : 4, 4 + up, 0),
            default,
            spawnVisual: false
        );
        _driver.StepUntil(
            () => _driver.FindAll<AutoReturnToPool>().Any(shown => shown.Object.Name == sparks),
            maxSeconds: 1
        );
    }

    /// <summary>
    /// The order matters to callers: the first foe is in row 5, the second in row 4 directly to his
    /// left. Seven is the most it can place, all neighbours of (4, 4) but (3, 3).
    /// </summary>
    Enemy[] Surround(int foes)
    {
        (int X, int Y)[] around = [(3, 5), (3, 4), (4, 3), (4, 5), (5, 4), (5, 5), (5, 3)];
        return [.. around.Take(foes).Select(at => _driver.Put<Enemy>("patient-foe", at.X, at.Y))];
    }
}
