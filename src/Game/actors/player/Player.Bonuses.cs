/// <summary>
/// Bonuses that count for a single use of an attack, such as those that a charged skill has earned. They are dropped
/// when that use never comes to its blow: otherwise they would wait for the next one, and add up.
/// </summary>
public partial class Player
{
    /// <summary>The skill was let go in the moment after a stage was full.</summary>
    protected bool pendingPerfectCharge;

    /// <summary>
    /// The skill that was let go and has its bonuses, but hasn't begun: something may go before it, such as a dash.
    /// </summary>
    AttackData? _letGo;

    public static object FixedChargeSkillDamageBonusSource { get; } = new();
    public static object PerfectChargeBonusSource { get; } = new();

    public void MarkPendingPerfectCharge(bool isPerfect) => pendingPerfectCharge = isPerfect;

    public override bool PerformAttackAction(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        Action? onAttackTiming = null
    )
    {
        bool begins = base.PerformAttackAction(attackData, onAttackStart, onAttackComplete, onAttackTiming);
        if (attackData != _letGo)
            return begins;
        if (!begins)
            ForgetBonuses(_letGo);
        _letGo = null;
        return begins;
    }

    protected override void ClearAttackSequence()
    {
        bool hasStruck = attackTimingIndex > 0;
        if (!hasStruck)
            ForgetBonuses(activeMainAttack);
        ForgetBonuses(_letGo);
        _letGo = null;
        base.ClearAttackSequence();
    }

    /// <summary>Gives the next use of the attack a bonus.</summary>
    protected void AddForOneUse(AttackData? attackData, object source, BonusType type, float value) =>
        AttackSystem.GetAttackInstance(attackData)?.AddOneTimeModifier(new(source, type, value));

    protected void ApplyChargeStageSkillDamageBonus(AttackData? attackData, int chargeSkillLevel)
    {
        if (chargeSkillLevel < 1 || AttributeSystem.Tuning is not { ChargeStageDamageBonusPerStage: > 0 and var bonus })
            return;
        AddForOneUse(attackData, this, BonusType.PercentDamage, bonus * Math.Min(chargeSkillLevel, ChargeStages));
    }

    protected void ApplyFixedChargeSkillDamageBonus(AttackData? attackData)
    {
        const float OfTimeRatio = 0.5f;
        if (
            !IsSkillAttackData(attackData)
            || AttributeSystem.Tuning
                is not { ChargeFixedUnitTimeSeconds: > 0 and var seconds, ChargeSkillDamageFromTimeRatio: true }
            || ChargeTime <= 0
        )
            return;
        AddForOneUse(
            attackData,
            FixedChargeSkillDamageBonusSource,
            BonusType.PercentDamage,
            (seconds / ChargeTime - 1) * OfTimeRatio
        );
    }

    protected void ApplyPerfectChargeSkillDamageBonus(AttackData? attackData)
    {
        if (!pendingPerfectCharge)
            return;
        pendingPerfectCharge = false;
        if (IsSkillAttackData(attackData) && AttributeSystem.Tuning is { PerfectChargeDamageBonus: > 0 and var bonus })
            AddForOneUse(attackData, PerfectChargeBonusSource, BonusType.PercentDamage, bonus);
    }

    protected void ApplyReleaseSkillAttackBonuses(AttackData? attackData)
    {
        if (attackData is not null)
            currentPlayerBlesses.ApplyReleaseSkillAttackBonuses(attackData);
    }

    /// <summary>Gives a skill that is let go all that its charge has earned.</summary>
    void AddSkillBonuses(AttackData? skill, int chargeSkillLevel)
    {
        _letGo = skill;
        ApplyChargeStageSkillDamageBonus(skill, chargeSkillLevel);
        ApplyFixedChargeSkillDamageBonus(skill);
        ApplyPerfectChargeSkillDamageBonus(skill);
        ApplyReleaseSkillAttackBonuses(skill);
    }

    /// <summary>Drops the bonuses that wait for the next use of the attack.</summary>
    void ForgetBonuses(AttackData? attack) => AttackSystem.GetAttackInstance(attack)?.ConsumeOneTimeModifiers();
}
