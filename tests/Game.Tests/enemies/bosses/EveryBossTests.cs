/*
 * Puts each enemy kind of the content on the ground in turn and checks the bosses among them:
 * attacks listed in secondHalfAttacks are excluded at 51 percent of health and allowed at exactly
 * half.
 */
using Engine;
using Xunit;

public sealed class EveryBossTests : BossGround
{
    [Fact]
    public void What_bosses_keep_for_their_second_half_comes_only_then()
    {
        int kept = 0;
        foreach (EnemyData kind in Driver.Content.All<EnemyData>())
        {
            if (
                Driver.Put<Enemy>(kind.prefab.Name, 4, 4) is EnemyBoss
                {
                    HealthSystem: var health,
                    AttackSystem: var attacks
                } boss
            )
                foreach (float part in (ReadOnlySpan<float>)[0.51f, 0.5f])
                {
                    health.SetCurrentHealth(health.MaxHp * part, 0);
                    // The exclusion is read only after a step, which gives the boss time to notice
                    // his new health.
                    Driver.Step();
                    foreach (AttackData attack in boss.secondHalfAttacks)
                        Assert.True(
                            attacks.IsExcludedFromPossibleAttack(attack) == part > 0.5f,
                            $"{kind}: {attack.Name} at {part}"
                        );
                    kept += boss.secondHalfAttacks.Length;
                }
            Driver.PutAwayEnemies();
        }
        // Fails if no boss kept an attack back, since the loops would then have checked nothing.
        Assert.NotEqual(0, kept);
    }
}
