/*
 * Checks that the lich's summoning is suppressed just while an enemy marked as summoned is alive,
 * and is allowed again after its death.
 */
using Engine;
using Xunit;

public sealed class LichTests : BossGround
{
    [Fact]
    public void He_calls_nobody_as_long_as_an_enemy_that_he_has_called_lives()
    {
        var lich = Put<EnemyLich>("lich", 4, 6);
        Driver.PutImmortalHero(4, 1);
        AttackInstance summon = lich.AttackSystem.GetAttackInstance(lich.summonAttack);
        Enemy waiting = Put<Enemy>("lich-digger", 1, 1),
            called = Put<Enemy>("lich-digger", 7, 1);
        Driver.Step();
        Assert.False(summon.SuppressFromPossibleAttack);
        // Both diggers are of the same kind, so this flag alone makes the difference.
        called.isSummonedEnemy = true;
        Driver.Step();
        Assert.True(summon.SuppressFromPossibleAttack);
        called.HealthSystem.ForceKill();
        Driver.Step();
        Assert.Equal((false, false), (summon.SuppressFromPossibleAttack, waiting.IsDie));
    }
}
