/// <summary>A boss who summons grave diggers, but only while none of them is alive.</summary>
public sealed class EnemyLich : PatternBoss
{
    /// <summary>Not one of his <see cref="EnemyBoss.secondHalfAttacks"/>: both are held back in the same way.</summary>
    public required AttackData summonAttack;

    protected override void LateUpdate()
    {
        if (!IsDie && AttackSystem.GetAttackInstance(summonAttack) is { } summon)
            summon.SuppressFromPossibleAttack = HasDigger();
    }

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
