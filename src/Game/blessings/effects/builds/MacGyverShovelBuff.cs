/// <summary>
/// Rewards switching between normal attacks and skills with stacks that strengthen the attack just
/// begun. Each performed attack goes through Count, which takes back the previous bonus, changes
/// the stacks by comparing the kind with _lastKind, and lends the new bonus to the running attack.
/// Update only watches for the end of a held skill, so that the next hold counts again.
/// </summary>
public sealed class MacGyverShovelBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveMacGyverShovelEffect(player, instance);
}

/// <summary>Alternating between normal attacks and skills makes each one stronger than the last.</summary>
public sealed class ActiveMacGyverShovelEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    const int MostSaved = 99;

    readonly StackCounter _stacks = new(player, instance);
    float _powerPercentPerStack;
    int _maxStacks;
    /// <summary>
    /// Begins as None and isn't restored with the stacks, so the first attack of either kind counts
    /// as a switch.
    /// </summary>
    AttackKind _lastKind;

    /// <summary>A skill that strikes again and again while it is held counts once, until it is let go.</summary>
    bool _holdSessionCounted;
    (AttackInstance Attack, AttackModifier Bonus)? _queued;

    enum AttackKind
    {
        None,
        Normal,
        Skill,
    }

    protected override void Begin()
    {
        _stacks.Restore(MostSaved);
        Listen(
            () => Hero.AttackSystem.onActionAttackPerformed += Count,
            () => Hero.AttackSystem.onActionAttackPerformed -= Count
        );
        // A bonus still waiting on an attack must not outlive the effect.
        AtEnd(Withdraw);
    }

    protected override void RecalculateStats()
    {
        _powerPercentPerStack = ValueOf(BlessTag.Power);
        _maxStacks = CountOf(BlessTag.Scale);
    }

    public void Update(float deltaTime)
    {
        if (!Hero.IsHoldChannelActive)
            _holdSessionCounted = false;
    }

    void Count(AttackData attack, bool isHoldChannelBasic)
    {
        // Later strikes of the same hold leave before Withdraw, so they neither change the stacks
        // nor take away the bonus queued by the first.
        if (isHoldChannelBasic && _holdSessionCounted)
            return;
        _holdSessionCounted = isHoldChannelBasic;
        AttackKind kind = isHoldChannelBasic ? AttackKind.Skill : KindOf(attack);
        // Attacks of neither kind don't break the alternation: _lastKind and the queued bonus stay
        // as they are.
        if (kind == AttackKind.None)
            return;
        Withdraw();
        if (_lastKind == kind)
            _stacks.Lose();
        else if (_stacks.Gain(_maxStacks))
            FlashIcon();
        _lastKind = kind;
        Strengthen(attack);
    }

    AttackKind KindOf(AttackData attack) =>
        Hero.IsSkillAttackData(attack) ? AttackKind.Skill
        : Hero.IsNormalAttackData(attack) ? AttackKind.Normal
        : AttackKind.None;

    void Strengthen(AttackData attack)
    {
        // The count can exceed the present maximum, as up to 99 stacks are restored. With 8
        // stacks, a maximum of 5 and 10 percent each, the bonus is 50.
        float bonus = _powerPercentPerStack * Math.Min(_stacks.Count, _maxStacks);
        if (bonus <= 0 || Hero.AttackSystem.GetAttackInstance(attack) is not { } begun)
            return;
        // The bonus is kept together with its attack, because Withdraw needs both to remove
        // exactly this one.
        _queued = (begun, new(this, BonusType.PercentDamage, bonus));
        begun.AddOneTimeModifier(_queued.Value.Bonus);
    }

    /// <summary>Takes back the bonus of the last attack, in case that has hit nobody and so not used it up.</summary>
    void Withdraw()
    {
        if (_queued is { } queued)
            queued.Attack.RemoveOneTimeModifier(queued.Bonus);
        _queued = null;
    }
}
