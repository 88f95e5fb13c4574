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
        if (
            (Object.GetInParents<RoomController>(alsoInactive: true) ?? GameManager.Instance.CurrentRoom)
            is not { } room
        )
            return false;
        IReadOnlyList<Enemy> enemies = room.SpawnedEnemies;
        for (int i = 0; i < enemies.Count; i++)
            if (enemies[i] is { enemyType: EnemyType.GraveDigger, isSummonedEnemy: true, IsDie: false, IsActive: true })
                return true;
        return false;
    }
}
