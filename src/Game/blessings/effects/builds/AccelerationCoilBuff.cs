/// <summary>
/// Turns charge steps into stacks that raise move speed and attack speed. Gain adds a stack while
/// the skill charges, and Update watches for the charge to end, then runs a timer before it puts
/// the stacks into the instance and tells the loss. The next charge takes from there what it can.
/// Update and Gain share _wasCharging, which lets BeginCharge act once per charge.
/// </summary>
public sealed class AccelerationCoilBuff : GatheringBuff
{
    public required float speedPerStack,
        secondsAfterSkill;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveAccelerationCoilEffect(player, instance, this);
}

/// <summary>
/// The hero gets quicker while he charges his skill, and stays so for a while after it. Stacks that karma keeps go into
/// the next charge.
/// </summary>
public sealed class ActiveAccelerationCoilEffect(Player player, BlessInstance instance, AccelerationCoilBuff buff)
    : GatheringEffect<AccelerationCoilBuff>(player, instance, buff),
        IUpdatableBuff
{
    readonly StackCounter _chargeStacks = new(player);
    float _chargeProgressInterval,
        _retentionTimer;
    int _maxStacks;
    bool _wasCharging;

    protected override void Begin()
    {
        // Passed as a function, because RecalculateStats can change the interval after this
        // subscription.
        OnChargeSteps(() => _chargeProgressInterval, Gain);
        AtEnd(() => Instance.customStateValue = 0);
    }

    protected override void RecalculateStats()
    {
        _chargeProgressInterval = StagesOf(BlessTag.Time);
        _maxStacks = CountOf(BlessTag.Scale);
        Apply();
    }

    public void Update(float deltaTime)
    {
        if (Hero.IsChargingActiveSkill)
        {
            BeginCharge();
            return;
        }
        if (_wasCharging)
            (_wasCharging, _retentionTimer) = (false, Buff.secondsAfterSkill);
        if (_retentionTimer <= 0)
            return;
        _retentionTimer -= BlessingTimeHelper.GetScaledDeltaTime(deltaTime);
        if (_retentionTimer > 0 || _chargeStacks.Count < 1)
            return;
        _chargeStacks.StoreIn(Instance);
        Apply();
        TellLoss();
    }

    void BeginCharge()
    {
        // Charging again before the timer runs out sets it to 0, so the stacks stay and aren't put
        // away halfway through the new charge.
        if (_wasCharging)
            return;
        (_wasCharging, _retentionTimer) = (true, 0);
        if (_chargeStacks.TakeFrom(Instance, _maxStacks))
            Apply();
    }

    /// <summary>Steps and hits also add to the charge. That doesn't count.</summary>
    void Gain()
    {
        if (!Hero.IsChargingActiveSkill)
            return;
        // A step may come before Update has noticed the charge, and stored stacks must be taken in
        // before the new one is counted.
        BeginCharge();
        if (!_chargeStacks.Gain(_maxStacks))
            return;
        Apply();
        TellGain(_chargeStacks.Count);
    }

    void Apply()
    {
        // With 5 stacks and a maximum of 3, only 3 count.
        float bonus = Buff.speedPerStack * Math.Min(_chargeStacks.Count, _maxStacks);
        SetStat(StatType.MoveSpeed, ModifierType.Percent, bonus);
        SetStat(StatType.AttackSpeed, ModifierType.Percent, bonus);
    }
}
