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
        wall.TakeDamage(Fighters.Hit(1_000));
        Assert.Equal(giant.normalAttack, giant.attacks[^1]);
        Assert.Equal(wall, Driver[3, 6].GridEntity);
        Assert.True(giant.PerformAttackAction(giant.normalAttack, onAttackComplete: () => ends++));
        Driver.Run(5);
        Assert.Equal((6, 1), (giant.ThisGrid?.y, ends));
        Assert.Equal((0, true), (hero.ThisGrid?.y, Driver[3, 6].GridEntity == giant));
    }
}
