using Engine;

/// <summary>
/// Counts cleared rooms for the achievements, and bosses that the hero has killed unhurt or with almost no health left.
/// </summary>
public sealed class AchievementEventBridge : Component
{
    const float LastBreath = 0.01f;

    Ref<Player> _hero;

    static AchievementManager Achievements => AchievementManager.Instance;

    /// <summary>The hero as the run keeps him, so that a closed game makes no difference.</summary>
    static SaveLoadDataManager.PlayerRuntime Kept => SaveLoadDataManager.Instance.Runtime.player1;

    protected override void Enabled()
    {
        EventManager events = EventManager.Instance;
        events.OnEnemyDied += Died;
        events.OnRoomCleared += Cleared;
        events.OnPlayerHit += Suffer;
        events.OnPlayerSpawned += Appeared;
    }

    protected override void Disabled()
    {
        EventManager events = EventManager.Instance;
        events.OnEnemyDied -= Died;
        events.OnRoomCleared -= Cleared;
        events.OnPlayerHit -= Suffer;
        events.OnPlayerSpawned -= Appeared;
    }

    static void Cleared(RoomController room) => Achievements.UpdateProgress(AchievementTriggerType.ClearRoom, 1);

    /// <summary>A hit that the shield absorbs counts as being hurt, too.</summary>
    static void Suffer(DamageInfo hit) => Kept.isUnhurtOver = true;

    void Appeared(Player hero) => _hero = hero;

    void Died(Enemy enemy)
    {
        if (enemy is not EnemyBoss || !AchievementManager.IsNormalModeAchievementRun())
            return;
        if (!Kept.isUnhurtOver)
            Achievements.UpdateProgress(AchievementTriggerType.KillBossWithoutHit, 1);
        Kept.isUnhurtOver = true;
        if (_hero.Now is { CurrentHp: > 0 and var left, MaxHp: var most } && left <= MathF.Ceiling(most * LastBreath))
            Achievements.UpdateProgress(AchievementTriggerType.KillBossNearDeath, 1);
    }
}
