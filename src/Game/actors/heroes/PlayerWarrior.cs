using Engine;

/// <summary>
/// Dashes into its charged attack, which makes enemies bleed. Its parry and the dash that pierces a whole line are earned by
/// breakthroughs and have files of their own.
/// </summary>
public sealed partial class PlayerWarrior : Player
{
    public const int ActiveSkillBleedGrade = 0;
    const float DashSpeed = 4.5f;

    /// <summary>In cells.</summary>
    public int dashDistance = 3;

    public override void PlayerInitializeFromRuntime(Grid startGrid, bool preserveCombatVitals)
    {
        base.PlayerInitializeFromRuntime(startGrid, preserveCombatVitals);
        ListenForParries();
        int level = BreakthroughLevel;
        if (level >= 2) AttributeSystem?.AddModifier(StatType.DefenceRate, new(0.03f, ModifierType.Const, this, StatModifierLayer.Meta));
        if (level >= 4) AttributeSystem?.AddModifier(StatType.Attack, new(0.05f, ModifierType.Percent, this, StatModifierLayer.Meta));
    }

    public override void ResetRunStartPassiveState()
    {
        base.ResetRunStartPassiveState();
        EndParry();
        breakthrough3SkillPathPositions.Clear();
    }

    public override void PerformSkillActionFromCasting(AttackData? attackData, Action? onAttackStart = null, Action? onAttackComplete = null, int chargeSkillLevel = 0)
    {
        if (CurrentState != CharacterState.Casting)
        {
            pendingPerfectCharge = false;
            return;
        }
        CurrentState = CharacterState.Idle;
        Animate(CastingAnimID, false);
        CompleteChargeBar(1);
        breakthrough3SkillPathPositions.Clear();
        ApplyChargeStageSkillDamageBonus(attackData, chargeSkillLevel);
        ApplyFixedChargeSkillDamageBonus(attackData);
        ApplyPerfectChargeSkillDamageBonus(attackData);
        ApplyReleaseSkillAttackBonuses(attackData);
        if (attackData is not null && attackData == chargeAttack && BreakthroughLevel >= 3) StartAction(Co_Pierce(attackData, onAttackStart, onAttackComplete));
        else if (!PerformDashAction(Direction, dashDistance, DashSpeed, onComplete: Strike)) Strike();

        void Strike()
        {
            // The light of the full charge goes with the dash, and no further.
            HideChargeBar(true);
            PerformAttackAction(attackData, onAttackStart, onAttackComplete);
        }
    }

    public override void OnAttackHit(AttackData attackData, IDamageable? target, DamageInfo damageInfo)
    {
        base.OnAttackHit(attackData, target, damageInfo);
        if ((attackData == chargeAttack || extraChargeAttacks.Contains(attackData)) && target?.Object.GetInParents<Enemy>() is { IsDie: false } enemy)
            enemy.ConditionHandler?.AddEffect(StatusType.Bleed, ActiveSkillBleedGrade, this, this);
    }

    public override string GetPassiveDescription(string format) => Fill(format, data.defenceRate * 100);

    public override string GetActiveDescription(string format) => Fill(format, dashDistance, (chargeAttack?.damageRate ?? 0) * 100);

    public override string GetBreakthroughDescription(int level, string format) => level switch
    {
        1 => Fill(format, parringTime),
        2 => Fill(format, 3),
        4 => Fill(format, 5),
        5 => Fill(format, 30, 300),
        _ => format,
    };
}
