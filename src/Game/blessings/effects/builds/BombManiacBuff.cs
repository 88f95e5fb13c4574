/// <summary>
/// Each area hit on an enemy adds an attack stack and restarts one timer that all stacks share.
/// Update runs that timer down and, at zero, clears every stack at once. Apply turns the count into
/// the attack bonus, so it must follow each change of the count or of the maximum.
/// </summary>
public sealed class BombManiacBuff : GatheringBuff
{
    public required float attackPerStack;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveBombManiacEffect(player, instance, this);
}

/// <summary>Hits of area attacks make the hero stronger for a moment.</summary>
public sealed class ActiveBombManiacEffect(Player player, BlessInstance instance, BombManiacBuff buff)
    : GatheringEffect<BombManiacBuff>(player, instance, buff),
        IUpdatableBuff
{
    readonly StackCounter _stacks = new(player, instance);
    float _duration,
        _remainingTime;
    int _maxStacks;

    protected override void Begin()
    {
        OnAreaHit(Gain);
        AtEnd(() => Instance.customStateValue = 0);
    }

    protected override void RecalculateStats()
    {
        _duration = ValueOf(BlessTag.Time);
        _maxStacks = CountOf(BlessTag.Scale);
        Apply();
    }

    public void Update(float deltaTime)
    {
        if (_stacks.Count < 1)
            return;
        _remainingTime -= BlessingTimeHelper.GetScaledDeltaTime(deltaTime);
        if (_remainingTime > 0)
            return;
        _stacks.Clear();
        Apply();
        TellLoss();
    }

    void Gain(IDamageable? target, DamageInfo hit)
    {
        // Besides targets of the enemy faction, this lets through those for which EnemyOf finds an
        // enemy.
        if (target is not { IsHittable: true } || target.Faction != Faction.Enemy && EnemyOf(target) is null)
            return;
        // Renewed before the stack is tried, so hits at full stacks still prolong the bonus.
        _remainingTime = _duration;
        if (!_stacks.Gain(_maxStacks))
            return;
        Apply();
        TellGain(_stacks.Count);
    }

    void Apply() =>
        SetStat(StatType.Attack, ModifierType.Percent, Buff.attackPerStack * Math.Min(_stacks.Count, _maxStacks));
}
