using Engine;
using Xunit;

public sealed class PlayerMageTests
{
    [Theory]
    [InlineData(0, "mage-bolt", "mage-fireball", "mage-fireball")]
    [InlineData(2, "mage-bolt", "mage-three-fireballs", "mage-three-fireballs")]
    [InlineData(4, "mage-burning-bolt", "mage-burning-fireballs", "mage-burning-fireballs")]
    [InlineData(5, "mage-burning-bolt", "mage-burning-fireballs", "mage-meteor")]
    public void Breakthroughs_bring_better_attacks(int level, string normal, string charged, string second)
    {
        using var ground = new HeroGround<PlayerMage>("mage", level);
        Assert.Equal((normal, charged, second), (ground.Hero.normalAttack?.Name, ground.Hero.GetChargeAttack(1)?.Name, ground.Hero.GetChargeAttack(2)?.Name));
        Assert.Equal(level >= 2 ? 0.63f : 0.7f, ground.Hero.ChargeTime, 0.001f);
        Assert.Equal(("15 1 50 3", "30 %", "3: 200 %"), (ground.Hero.GetPassiveDescription("{0} {1} {2} {3}"), ground.Hero.GetBreakthroughDescription(3, "{0} %"),
            ground.Hero.GetBreakthroughDescription(5, "{0}: {1} %")));
    }

    [Theory]
    [InlineData(0, false, 3)]
    [InlineData(1, false, 6)]
    [InlineData(1, true, 3)]
    public void A_meteor_falls_on_each_of_three_enemies_and_twice_with_karma(float chance, bool isSwitchedOff, int meteors)
    {
        using var ground = new HeroGround<PlayerMage>("mage", level: 5);
        foreach (int x in new[] { 2, 4, 6 }) ground.Foe(x);
        ground.Foe(7, 0);
        (ground.Hero.AttributeSystem!.SummonDuplicateChance, ground.Hero.AttributeSystem.SummonDuplicatePerformance) = (chance, 0.5f);
        int fallen = 0;
        ground.Hero.AttackSystem!.OnModuleSpawned += (_, _) => fallen++;
        ground.Release(level: 2, seconds: 0);
        ground.Driver.StepUntil(() => fallen == 3, maxSeconds: 1);
        if (isSwitchedOff)
        {
            ground.Hero.Object.IsOn = false;
            ground.Hero.Object.IsOn = true;
        }
        ground.Driver.Run(1.5f);
        Assert.Equal(meteors, fallen);
    }

    [Fact]
    public void Meteors_hit_when_they_land()
    {
        using var ground = new HeroGround<PlayerMage>("mage", level: 5);
        Enemy foe = ground.Foe(4);
        ground.Release(level: 2, seconds: 0.6f);
        Assert.Equal(10000, foe.CurrentHp);
        ground.Driver.Run(0.6f);
        Assert.True(foe.CurrentHp < 10000);
    }

    [Theory]
    [InlineData(2, false)]
    [InlineData(3, true)]
    public void Fire_spreads_from_the_dead(int level, bool spreads)
    {
        using var ground = new HeroGround<PlayerMage>("mage", level);
        (Enemy burning, Enemy near, Enemy far) = (ground.Foe(3), ground.Foe(5, 0), ground.Foe(6));
        burning.ConditionHandler!.AddEffect(StatusType.Burn, 0, ground.Hero, this);
        burning.HealthSystem!.ForceKill();
        Assert.Equal((spreads, false), (near.ConditionHandler!.HasStatus(StatusType.Burn), far.ConditionHandler!.HasStatus(StatusType.Burn)));
    }
}
