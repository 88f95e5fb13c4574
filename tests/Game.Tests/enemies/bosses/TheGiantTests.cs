/*
 * Tests two attacks of a large boss, a throw that moves both him and the hero, and a volley of
 * shards announced by red areas. The AI is off, so each test chooses the attack itself and then
 * compares positions, warning time or the number of marked columns.
 */
using Engine;
using Xunit;

public sealed class TheGiantTests : BossGround
{
    [Fact]
    public void He_throws_the_hero_down_and_takes_a_step_over_the_ice()
    {
        var giant = Put<EnemyTheGiant>("the-giant", 4, 7);
        Player hero = Driver.PutImmortalHero(4, 6);
        var wall = Driver.Put<TheGiantIceWall>("ice-wall", 3, 6);
        giant.aiMachine.OnDisableAI();
        int ends = 0;
        Driver.Run(5);
        // Even this heavy hit leaves the wall in its cell, so only the throw that follows can
        // clear it.
        wall.TakeDamage(Fighters.Hit(1_000));
        Assert.Equal(giant.normalAttack, giant.attacks[^1]);
        Assert.Equal(wall, Driver[3, 6].GridEntity);
        Assert.True(giant.PerformAttackAction(giant.normalAttack, onAttackComplete: () => ends++));
        Driver.Run(5);
        // He steps from row 7 to row 6, and the hero flies from row 6 down to row 0. The wall's
        // cell now belongs to the giant, who takes up more than one column.
        Assert.Equal((6, 1), (giant.ThisGrid?.y, ends));
        Assert.Equal((0, true), (hero.ThisGrid?.y, Driver[3, 6].GridEntity == giant));
    }

    /// <summary>Also behind him, where they hang in the air at first.</summary>
    [Theory]
    [InlineData(8)]
    [InlineData(6)]
    [InlineData(1)]
    public void His_shards_hit_only_where_it_has_long_been_red(int row)
    {
        // He stands in row 7, so row 8 is behind him, row 6 right before him and row 1 far off.
        var giant = Put<EnemyTheGiant>("the-giant", 4, 7);
        giant.aiMachine.OnDisableAI();
        Player hero = Driver.Put<Player>("warrior", 4, row);
        hero.AttributeSystem.SetBaseStat(StatType.DefenceRate, 0);
        Assert.InRange(SecondsOfRed(Driver, hero, giant, giant.skill2Attack), 0.55, 3);
    }

    [Fact]
    public void Where_he_falls_before_he_throws_it_is_no_longer_red()
    {
        var giant = Put<EnemyTheGiant>("the-giant", 4, 7);
        giant.aiMachine.OnDisableAI();
        Driver.StepUntil(() => giant.PerformAttackAction(giant.skill2Attack), maxSeconds: 10);
        Driver.StepUntil(() => Columns() == 4, maxSeconds: 3);
        giant.HealthSystem.ForceKill();
        Driver.Run(0.2f);
        // Of the four marked columns one stays, so his death withdraws the warnings of shards not
        // yet thrown.
        Assert.Equal(1, Columns());

        int Columns() => Driver.FindAll<DangerArea>().DistinctBy(area => area.Object.Position.X).Count();
    }
}
