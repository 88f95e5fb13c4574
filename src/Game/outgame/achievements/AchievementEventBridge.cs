using Engine;

/// <summary>
/// Counts cleared rooms for the achievements, and bosses that the hero has killed unhurt or with almost no health left.
/// </summary>
public sealed class AchievementEventBridge : Component
{
    const float LastBreath = 0.01f;

    RoomController? _room;
    HealthSystem? _health;

    /// <summary>True from the hero's appearance until he is hurt or a boss has fallen.</summary>
    bool _isUnhurt;

    static AchievementManager Achievements => AchievementManager.Instance;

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

    void Appeared(Player hero)
    {
        Watch(hero.HealthSystem);
        _isUnhurt = true;
    }

    /// <summary>A hit that the shield absorbs counts as being hurt, too.</summary>
    void Suffer(DamageInfo hit) => _isUnhurt &= hit.Taken == 0;

    void Died(Enemy enemy)
    {
        if (enemy is not EnemyBoss || !AchievementManager.IsNormalModeAchievementRun())
            return;
        if (_isUnhurt)
            Achievements.UpdateProgress(AchievementTriggerType.KillBossWithoutHit, 1);
        _isUnhurt = false;
        if (
            _health is { IsAlive: true, CurrentHp: > 0 and var left, MaxHp: var most }
            && left <= MathF.Ceiling(most * LastBreath)
        )
            Achievements.UpdateProgress(AchievementTriggerType.KillBossNearDeath, 1);
    }
}
