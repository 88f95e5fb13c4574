/// <summary>
/// Builds up attack with each normal hit on an enemy and drops it after a pause. Count adds a
/// stack, notes the time and writes the whole bonus; Update compares the time since then with
/// _resetTime.
/// </summary>
public sealed class UltralightFleuretBuff : BlessBuff
{
    public required float attackPerHit;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveUltralightFleuretEffect(player, instance, this);
}

/// <summary>Each normal hit makes the hero stronger, until he pauses for too long.</summary>
public sealed class ActiveUltralightFleuretEffect(Player player, BlessInstance instance, UltralightFleuretBuff buff)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    readonly StackCounter _stacks = new(player);
    float _resetTime;
    double _lastAttackTime;

    protected override void Begin() => OnNormalHit(Count);

    protected override void RecalculateStats() => _resetTime = ValueOf(BlessTag.Time);

    public void Update(float deltaTime)
    {
        if (_stacks.Count == 0 || BlessingTimeHelper.GetScaledElapsedTime(_lastAttackTime) < _resetTime)
            return;
        // Renewed even if Lose returns false. The bonus then stays, and the next try comes only
        // after another full pause.
        _lastAttackTime = Hero.Clock.Time;
        if (_stacks.Lose())
            SetStat(StatType.Attack, ModifierType.Percent, 0);
    }

    void Count(IDamageable? target, DamageInfo hit)
    {
        if (target is not { Faction: Faction.Enemy })
            return;
        _lastAttackTime = Hero.Clock.Time;
        _stacks.Gain();
        // This is the total and not an addition: 5 stacks at 0.02 give 0.1.
        SetStat(StatType.Attack, ModifierType.Percent, _stacks.Count * buff.attackPerHit);
        FlashIcon();
    }
}
