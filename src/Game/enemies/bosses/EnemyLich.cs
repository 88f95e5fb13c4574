/// <summary>Calls no more grave diggers while one that he has called lives.</summary>
public sealed class EnemyLich : PatternBoss
{
    public required AttackData summonAttack;

    protected override void LateUpdate()
    {
        if (!IsDie && AttackSystem.GetAttackInstance(summonAttack) is { } summon)
            summon.SuppressFromPossibleAttack = HasDigger();
    }

    bool HasDigger()
    {
        // Asked in each step, and `foreach` over such a list would leave garbage.
        IReadOnlyList<Enemy> enemies = GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [];
        for (int i = 0; i < enemies.Count; i++)
            if (enemies[i] is { enemyType: EnemyType.GraveDigger, isSummonedEnemy: true, IsDie: false, IsActive: true })
                return true;
        return false;
    }
}
