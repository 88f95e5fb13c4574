/// <summary>
/// The archer's blows push foes away, and while a press is held she shoots one arrow after the other. From the first
/// breakthrough on every third blow or arrow is critical.
/// </summary>
public sealed class PlayerArcher : ChannellingPlayer
{
    const string archerSpeedBuffID = "Archer_3rdShot_SpeedBuff";
    const int SpecialShot = 3;

    // These numbers serve the description alone. How far an arrow really flies follows from the speed and the duration
    // of the attack in `archer.xml`: change both together.
    public float channelInterval = 0.5f;
    public int pushDistance = 1,
        shotRange = 3;

    /// <summary>
    /// How much faster every third blow or arrow makes her, as a part of her speed. It lasts until a press is held or
    /// let go.
    /// </summary>
    public required float breakthrough3Speed;
    public required AttackData breakthrough4ChargeAttack,
        breakThrough5Attack;

    int _shotCount;

    AttackData? ChannelAttack => BreakthroughLevel >= 4 ? breakthrough4ChargeAttack : GetHoldAttack();

    public override bool IsHoldChannelBasicAttack(AttackData? data) =>
        base.IsHoldChannelBasicAttack(data) || data == breakthrough4ChargeAttack;

    public override void StartCasting()
    {
        // The count begins anew with each press that is held.
        if (IsActionEnable())
            ForgetShots();
        base.StartCasting();
    }

    public override void OnAttackHit(AttackData attackData, IDamageable? target, DamageInfo damageInfo)
    {
        base.OnAttackHit(attackData, target, damageInfo);
        if (BreakthroughLevel >= 5 && (attackData == normalAttack || IsHoldChannelBasicAttack(attackData)))
            AttackSystem.GenerateAttack(breakThrough5Attack, this);
    }

    public override void PlayerInitializeFromRuntime(Grid startGrid, bool preserveCombatVitals)
    {
        base.PlayerInitializeFromRuntime(startGrid, preserveCombatVitals);
        ForgetShots();
    }

    public override string GetPassiveDescription(string format) => Fill(format, PercentOf(normalAttack), pushDistance);

    public override string GetActiveDescription(string format) =>
        Fill(format, channelInterval, shotRange + (BreakthroughLevel >= 4 ? 1 : 0), PercentOf(ChannelAttack), 0);

    public override string GetBreakthroughDescription(int level, string format) =>
        level switch
        {
            1 => Fill(format, SpecialShot),
            2 => Fill(format, PercentOfBreakthrough(level)),
            3 => Fill(format, channelInterval * 2, Percent(breakthrough3Speed)),
            4 => Fill(format, 1),
            5 => Fill(format, PercentOf(breakThrough5Attack)),
            _ => format,
        };

    protected internal override IEnumerable<Vector2Int> ReachNow =>
        BreakthroughLevel >= 4 ? base.ReachNow.Append(new(0, shotRange + 1)) : base.ReachNow;

    protected override IEnumerable<AttackData> ActionAttacks => base.ActionAttacks.Append(breakthrough4ChargeAttack);

    protected override AttackData? PrepareShot() => ChannelAttack;

    protected override void LetGo(AttackData attack)
    {
        if (BreakthroughLevel < 1 || ++_shotCount % SpecialShot != 0)
        {
            base.LetGo(attack);
            return;
        }
        if (BreakthroughLevel >= 3)
            SpeedUp();
        AttackSystem.GenerateAttack(attack, this, new(this, BonusType.OnetimeCritical, 1));
    }

    protected override void StopHolding()
    {
        base.StopHolding();
        SlowDown();
    }

    void ForgetShots()
    {
        _shotCount = 0;
        SlowDown();
    }

    void SpeedUp()
    {
        SlowDown();
        AttributeSystem.AddModifier(
            StatType.AttackSpeed,
            new(breakthrough3Speed, ModifierType.Percent, archerSpeedBuffID, StatModifierLayer.Run)
        );
    }

    void SlowDown() => AttributeSystem.RemoveAllModifiersFromSource(archerSpeedBuffID);
}
