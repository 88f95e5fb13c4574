public sealed class HuntersInstinctBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveHuntersInstinctEffect(player, instance);
}

/// <summary>In a room full of enemies, more hits are critical.</summary>
public sealed class ActiveHuntersInstinctEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance)
{
    const float CritRateBonus = 20;

    float _enemyThreshold;
    bool _isBuffActive;

    protected override void Begin()
    {
        EventManager events = EventManager.Instance;
        Listen(() => events.OnEnemyCountChanged += Check, () => events.OnEnemyCountChanged -= Check);
    }

    protected override void RecalculateStats()
    {
        Keep(BlessTag.Scale, ref _enemyThreshold);
        Check(GameManager.Instance.CurrentRoom is { IsAlive: true } room ? room.GetAliveEnemyCount() : 0);
    }

    void Check(int aliveEnemies)
    {
        bool isCrowd = aliveEnemies >= (int)_enemyThreshold;
        if (isCrowd == _isBuffActive)
            return;
        _isBuffActive = isCrowd;
        SetStat(StatType.CriticalRate, ModifierType.Const, isCrowd ? CritRateBonus : 0);
        if (isCrowd)
            FlashIcon();
    }
}
