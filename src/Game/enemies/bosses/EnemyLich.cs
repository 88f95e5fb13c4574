/// <summary>A boss who summons grave diggers, but only while none of them is alive.</summary>
public sealed class EnemyLich : PatternBoss
{
    public required AttackData summonAttack;

    protected override bool IsHeldBack(AttackData attack) =>
        attack == summonAttack && HasDigger() || base.IsHeldBack(attack);

    bool HasDigger()
    {
        // Runs in each step, where `foreach` over an interface would allocate.
        IReadOnlyList<Enemy> enemies = GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [];
        for (int i = 0; i < enemies.Count; i++)
            if (enemies[i] is { enemyType: EnemyType.GraveDigger, isSummonedEnemy: true, IsDie: false, IsActive: true })
                return true;
        return false;
    }
}
