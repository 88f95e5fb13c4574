public sealed class BrokenHourglassBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBrokenHourglassEffect(player, instance);
}

/// <summary>In each room the hero begins strong, and grows tired.</summary>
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

    // Nothing of it is saved, so the room in which a run goes on begins anew.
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

    /// <summary>In grains that nobody feels: all stats are counted anew each time.</summary>
    void Give()
    {
        float bonus = _left <= 0 ? 0 : MathF.Ceiling(_currentAttackBonus * _left / _activeDuration / Grain) * Grain;
        if (bonus == _given)
            return;
        _given = bonus;
        SetStat(StatType.Attack, ModifierType.Percent, bonus);
    }
}
