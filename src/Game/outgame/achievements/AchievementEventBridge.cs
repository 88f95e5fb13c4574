using Engine;

/// <summary>
/// Counts cleared rooms for the achievements, and bosses that the hero has killed unhurt or with almost no health left.
/// </summary>
public sealed class AchievementEventBridge : Component
{
    const float LastBreath = 0.01f;

    RoomController? _room;
    HealthSystem? _health;

    static AchievementManager Achievements => AchievementManager.Instance;

    /// <summary>The hero as the run keeps him, so that a closed game makes no difference.</summary>
    static SaveLoadDataManager.PlayerRuntime Kept => SaveLoadDataManager.Instance.Runtime.player1;

    protected override void Enabled()
    {
        EventManager events = EventManager.Instance;
        events.OnEnemyDied += Died;
        events.OnRoomEnter += Entered;
        events.OnPlayerSpawned += Appeared;
    }

    protected override void Disabled()
    {
        EventManager events = EventManager.Instance;
        events.OnEnemyDied -= Died;
        events.OnRoomEnter -= Entered;
        events.OnPlayerSpawned -= Appeared;
        Watch(room: null);
        Watch(health: null);
    }

    static void Cleared() => Achievements.UpdateProgress(AchievementTriggerType.ClearRoom, 1);

    void Entered(Room entered) => Watch(GameManager.Instance.CurrentRoom);

    void Watch(RoomController? room)
    {
        if (_room is not null)
            _room.onRoomCleared -= Cleared;
        _room = room;
        if (_room is not null)
            _room.onRoomCleared += Cleared;
    }

    void Watch(HealthSystem? health)
    {
        if (_health is not null)
            _health.OnDamaged -= Suffer;
        _health = health;
        if (_health is not null)
            _health.OnDamaged += Suffer;
    }

    void Appeared(Player hero) => Watch(hero.HealthSystem);

    /// <summary>A hit that the shield absorbs counts as being hurt, too.</summary>
    static void Suffer(DamageInfo hit) => Kept.isUnhurtOver |= hit.Taken > 0;

    void Died(Enemy enemy)
    {
        if (enemy is not EnemyBoss || !AchievementManager.IsNormalModeAchievementRun())
            return;
        if (!Kept.isUnhurtOver)
            Achievements.UpdateProgress(AchievementTriggerType.KillBossWithoutHit, 1);
        Kept.isUnhurtOver = true;
        if (
            _health is { IsAlive: true, CurrentHp: > 0 and var left, MaxHp: var most }
            && left <= MathF.Ceiling(most * LastBreath)
        )
            Achievements.UpdateProgress(AchievementTriggerType.KillBossNearDeath, 1);
    }
}
