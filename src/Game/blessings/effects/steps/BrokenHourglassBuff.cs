public sealed class BrokenHourglassBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBrokenHourglassEffect(player, instance);
}

/// <summary>The hero enters each room with a bonus to his attack, which then runs out.</summary>
public sealed class ActiveBrokenHourglassEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    const float Grain = 0.01f;

    float _currentAttackBonus,
        _currentDuration,
        _activeDuration,
        _left,
        _given;

    // The bonus isn't saved, so it begins again in the room in which a run is resumed.
    protected override void Begin() => OnRoomEnter(Turn, alsoResumed: true);

    protected override void RecalculateStats()
    {
        _currentAttackBonus = ValueOf(BlessTag.Power);
        _currentDuration = ValueOf(BlessTag.Time);
    }

    public void Update(float deltaTime)
    {
        if (_left <= 0)
            return;
        _left -= BlessingTimeHelper.GetScaledDeltaTime(deltaTime);
        Give();
    }

    void Turn()
    {
        _left = _activeDuration = _currentDuration;
        Give();
        FlashIcon();
    }

    /// <summary>
    /// Changes the bonus in small steps rather than continuously, since each change recalculates all stats.
    /// </summary>
    void Give()
    {
        float bonus = _left <= 0 ? 0 : MathF.Ceiling(_currentAttackBonus * _left / _activeDuration / Grain) * Grain;
        if (bonus == _given)
            return;
        _given = bonus;
        SetStat(StatType.Attack, ModifierType.Percent, bonus);
    }
}
