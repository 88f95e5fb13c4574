/// <summary>
/// Switches a fixed critical rate bonus on and off as the number of living enemies crosses a
/// threshold. Check does this both for the enemy count event and after a recalculation, and
/// remembers the state so that only a change sets the stat.
/// </summary>
public sealed class HuntersInstinctBuff : BlessBuff
{
    public required float criticalRateBonus;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveHuntersInstinctEffect(player, instance, this);
}

/// <summary>While there are many enemies in the room, more hits are critical.</summary>
public sealed class ActiveHuntersInstinctEffect(Player player, BlessInstance instance, HuntersInstinctBuff buff)
    : BlessingEffect(player, instance)
{
    int _enemyThreshold;
    bool _isBuffActive;

    protected override void Begin()
    {
        EventManager events = EventManager.Instance;
        Listen(() => events.OnEnemyCountChanged += Check, () => events.OnEnemyCountChanged -= Check);
    }

    protected override void RecalculateStats()
    {
        _enemyThreshold = CountOf(BlessTag.Scale);
        // The threshold may have moved, so the count is checked at once. Without a live room it is
        // 0.
        Check(GameManager.Instance.CurrentRoom is { IsAlive: true } room ? room.GetAliveEnemyCount() : 0);
    }

    void Check(int aliveEnemies)
    {
        bool isCrowd = aliveEnemies >= _enemyThreshold;
        // With a threshold of 5, going from 5 to 6 enemies does nothing, and falling to 4 removes
        // the bonus.
        if (isCrowd == _isBuffActive)
            return;
        _isBuffActive = isCrowd;
        SetStat(StatType.CriticalRate, ModifierType.Const, isCrowd ? buff.criticalRateBonus : 0);
        if (isCrowd)
            FlashIcon();
    }
}
