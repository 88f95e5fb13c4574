/*
 * Checks that a boss is shielded while at least one of his two hands lives, and that he calls a
 * second pair once at half health. The constructor sets up the fight and lets it run until the
 * hands are there. xUnit builds a new instance for each test, so no damage carries over.
 */
using Xunit;

public sealed class TheAncientGolemTests : BossGround
{
    readonly EnemyTheAncientGolem _golem;

    public TheAncientGolemTests()
    {
        _golem = Put<EnemyTheAncientGolem>("the-ancient-golem", 4, 6);
        Driver.PutImmortalHero(4, 1);
        Driver.Run(5);
    }

    HealthSystem Health => _golem.HealthSystem;

    /// <summary>
    /// Builds a new array on each read and leaves out the dead, so its length is the number of
    /// living hands.
    /// </summary>
    Enemy[] Hands =>
        [
            .. Room.SpawnedEnemies.Where(enemy =>
                enemy is { enemyType: EnemyType.TheHandL or EnemyType.TheHandR, IsDie: false }
            ),
        ];

    [Fact]
    public void Only_without_his_hands_can_he_be_hurt()
    {
        Assert.True(_golem.IsShieldOn);
        Health.TakeDamage(Fighters.Hit(50));
        Assert.Equal(Health.MaxHp, Health.CurrentHp);
        // Kept in a local, because after the first death a fresh read would hold one hand and
        // index 1 would fail.
        Enemy[] hands = Hands;
        hands[0].HealthSystem.ForceKill();
        Driver.Run(0.1f);
        Assert.True(_golem.IsShieldOn);
        hands[1].HealthSystem.ForceKill();
        Driver.Run(0.1f);
        Assert.False(_golem.IsShieldOn);
        Health.TakeDamage(Fighters.Hit(50));
        Assert.True(Health.CurrentHp < Health.MaxHp);
    }

    [Fact]
    public void At_half_of_his_health_he_calls_new_hands_but_only_once()
    {
        BreakHands();
        // One point more than half: of 1,000 health, a full hit of 501 leaves 499.
        Health.TakeDamage(Fighters.Hit(Health.MaxHp / 2 + 1));
        Driver.Run(3);
        Assert.Equal((true, 2), (_golem.IsShieldOn, Hands.Length));
        BreakHands();
        Health.TakeDamage(Fighters.Hit(Health.MaxHp));
        Driver.Run(3);
        Assert.Equal((true, 0), (_golem.IsDie, Hands.Length));
    }

    void BreakHands()
    {
        foreach (Enemy hand in Hands)
            hand.HealthSystem.ForceKill();
        Driver.Run(0.1f);
    }
}
