/*
 * Plays out the tentacle attacks of one boss on a test board and checks when they hurt, which
 * columns they mark and what they leave behind. The first two tests switch off the boss's own AI,
 * so that only the attack they start themselves is running. One goes through a full attack with
 * damage, the other hands a bare module to the executor and reads the marked columns. The last
 * test needs no boss and calls the static column picker directly.
 */
using Engine;
using Xunit;

public sealed class PotrakenTests : BossGround
{
    [Fact]
    public void A_tentacle_strikes_whoever_stands_in_its_column_and_nothing_is_left_of_its_attack()
    {
        var boss = Put<EnemyPotraken>("potraken", 4, 8);
        boss.aiMachine.OnDisableAI();
        Player hero = Driver.Put<Player>("warrior", 5, 4);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        Enemy friend = Put<Enemy>("flower", 5, 2);
        friend.aiMachine.OnDisableAI();
        // Counted after the boss, hero and flower are placed, so the last assertion sees only what
        // the attack itself took from the pool.
        int outstanding = Driver.Game.Pool.Outstanding,
            health = hero.CurrentHp;
        boss.AttackSystem.GenerateAttack(
            boss.attacks.Single(attack => attack.behaviorModule is PotrakenAttackBehaviorModule),
            boss
        );
        // Stops a tenth of a second short of the strike, where health must be untouched. The next
        // run ends two tenths past it.
        Driver.Run(boss.attackDelay - 0.1f);
        Assert.Equal(health, hero.CurrentHp);
        Driver.Run(0.3f);
        Assert.Equal((true, friend.Data.MaxHp), (hero.CurrentHp < health, friend.CurrentHp));
        Driver.Run(4);
        Assert.Equal(outstanding, Driver.Game.Pool.Outstanding);
    }

    [Theory]
    [InlineData(PotrakenBehaviorModule.PotrakenAttackType.Column, "4")]
    [InlineData(PotrakenBehaviorModule.PotrakenAttackType.WidePillar, "2 3 5 6")]
    [InlineData(PotrakenBehaviorModule.PotrakenAttackType.SweepLeft, "2 3 4")]
    [InlineData(PotrakenBehaviorModule.PotrakenAttackType.SweepRight, "4 5 6")]
    public void An_attack_can_name_the_pattern_of_the_tentacles(
        PotrakenBehaviorModule.PotrakenAttackType pattern,
        string columns
    )
    {
        var boss = Put<EnemyPotraken>("potraken", 4, 8);
        boss.aiMachine.OnDisableAI();
        boss.AttackSystem.CreateModuleExecutor(
            new()
            {
                damageRate = 0,
                behaviorModule = new PotrakenBehaviorModule { attackType = pattern },
            },
            boss,
            null,
            default
        );
        // The boss stands in column 4, so a wide pillar marks two columns on either side and
        // leaves his own free.
        Driver.Run(0.1f);
        Assert.Equal(
            columns,
            string.Join(' ', Driver.FindAll<DangerArea>().Select(area => area.Object.Position.X).Distinct().Order())
        );
        Assert.Null(Driver.Game.Scenes.Find<ModuleExecutor>());
    }

    [Theory]
    [InlineData(3, new[] { 1, 2 })]
    [InlineData(0, new[] { -1, 0, 1 })]
    [InlineData(-9, new[] { -2, -1 })]
    public void The_safe_column_is_never_far(int hero, int[] columns)
    {
        // The pick is random, so one call could pass by luck.
        for (int i = 0; i < 30; i++)
            Assert.Contains(EnemyPotraken.PickRandomWidePillarExcludeNearPlayer(new(hero, -3)).x, columns);
    }
}
