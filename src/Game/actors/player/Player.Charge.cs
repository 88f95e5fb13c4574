using Audio.SFX;
using Engine;

/// <summary>
/// The hero charges its skill while a press is held, and lets it go with all that the charge has earned.
/// </summary>
public partial class Player
{
    public AttackData? chargeAttack;

    /// <summary>The attacks that it lets go after the second stage, the third one, and so on.</summary>
    public List<AttackData> extraChargeAttacks = [];

    /// <summary>The cells that it reaches when the hero looks up. None for one that finds its goal itself.</summary>
    public Vector2Int[] chargeReach = [];

    /// <summary>The skill was let go in the moment after a stage was full.</summary>
    protected bool pendingPerfectCharge;

    /// <summary>
    /// The attack that was let go. It has its bonuses, and comes as soon as what goes before it is over, such as a
    /// dash.
    /// </summary>
    AttackData? _letGo;

    /// <summary>A charge was let go too early.</summary>
    public event Action? FizzledOut;

    /// <summary>How many presses in a row were held and brought nothing: no step, no skill.</summary>
    public int HeldInVain { get; private set; }

    /// <summary>How far a charge can grow: a stage for each attack, and those that blessings add.</summary>
    public int ChargeStages => extraChargeAttacks.Count + 1 + Math.Max(AttributeSystem.ChargeStageExtraCount, 0);

    public static object FixedChargeSkillDamageBonusSource { get; } = new();
    public static object PerfectChargeBonusSource { get; } = new();

    /// <summary>Whether holding charges a skill.</summary>
    public virtual bool UsesActiveSkillChargeBar => true;

    /// <summary>Some heroes spend something on their skill. Without that, holding brings nothing.</summary>
    public virtual bool HasWhatSkillNeeds => true;

    /// <summary>The charge grows.</summary>
    public bool IsChargingActiveSkill => UsesActiveSkillChargeBar && thisController.isCharging;

    /// <summary>The hero charges, or is about to let go.</summary>
    public bool IsHoldingActiveSkill =>
        UsesActiveSkillChargeBar && (thisController.isCharging || CurrentState == CharacterState.Casting);

    /// <summary>Whether the hero keeps something up just now, as some do while a press is held.</summary>
    public virtual bool IsHoldChannelActive => false;

    protected virtual string CastingAnimID => PlayerAnimID.Casting;

    public virtual void StartCasting()
    {
        if (!IsActionEnable())
            return;
        AdvanceCombatRoomFromEntryForSkillCharge();
        CurrentState = CharacterState.Casting;
        CurrentActionDuration = 0;
        TimeInCurrentAction = 0;
        Animate(CastingAnimID, true);
        TryPlaySkillChargeSound();
        BeginChargeBar();
    }

    public override void BeginAction(
        CharacterState state,
        float duration,
        Action? onStart = null,
        Action? onComplete = null
    )
    {
        HeldInVain = 0;
        base.BeginAction(state, duration, onStart, onComplete);
    }

    public virtual void CancelCasting()
    {
        if (CurrentState != CharacterState.Casting)
            return;
        EndCasting();
        HideChargeBar(true);
    }

    public virtual void PerformSkillActionFromCasting(
        AttackData? attackData,
        Action? onAttackStart = null,
        Action? onAttackComplete = null,
        int chargeSkillLevel = 0
    )
    {
        if (CurrentState != CharacterState.Casting)
        {
            pendingPerfectCharge = false;
            return;
        }
        EndCasting();
        _letGo = attackData;
        ApplyChargeStageSkillDamageBonus(attackData, chargeSkillLevel);
        ApplyFixedChargeSkillDamageBonus(attackData);
        ApplyPerfectChargeSkillDamageBonus(attackData);
        ApplyReleaseSkillAttackBonuses(attackData);
        Release(attackData, onAttackStart, onAttackComplete);
    }

    public AttackData? GetChargeAttack(int level) =>
        level <= 1 || extraChargeAttacks.Count == 0
            ? chargeAttack
            : extraChargeAttacks[Math.Min(level - 2, extraChargeAttacks.Count - 1)];

    public void MarkPendingPerfectCharge(bool isPerfect) => pendingPerfectCharge = isPerfect;

    /// <summary>
    /// Let go before anything was charged: bar and ring run out and it ends in a puff, or the player would wonder
    /// whether the game has heard him.
    /// </summary>
    public void FizzleOut()
    {
        const float Soft = 0.6f;
        if (CurrentState != CharacterState.Casting)
            return;
        HeldInVain++;
        Pool.Get(ChildTransform.Need<FallSigns>().dust, Object.Position);
        Sfx.Play(SfxId.UI_Cancel, Soft);
        chargeBar?.RunOut();
        FizzledOut?.Invoke();
    }

    /// <summary>The charge is over, and the attack has all that it has earned.</summary>
    protected virtual void Release(AttackData? attack, Action? onAttackStart, Action? onAttackComplete)
    {
        HideChargeBar(true);
        PerformAttackAction(attack, onAttackStart, onAttackComplete);
    }

    /// <summary>The hero lacks something that the skill needs, and the player hears it.</summary>
    protected void RefuseSkill()
    {
        CancelCasting();
        pendingPerfectCharge = false;
        HeldInVain++;
        Sfx.Play(SfxId.UI_Error);
    }

    protected void AdvanceCombatRoomFromEntryForSkillCharge() =>
        GameManager.Instance.TryAdvanceCombatRoomFromEntryToActive(GameManager.SkillCharge);

    // Each for the next use of the attack alone, and heroes add them in this order.

    protected void ApplyChargeStageSkillDamageBonus(AttackData? attackData, int chargeSkillLevel)
    {
        if (chargeSkillLevel < 1 || AttributeSystem is not { ChargeStageDamageBonusPerStage: > 0 } stats)
            return;
        AddForOneUse(
            attackData,
            this,
            BonusType.PercentDamage,
            stats.ChargeStageDamageBonusPerStage * Math.Min(chargeSkillLevel, ChargeStages)
        );
    }

    protected void ApplyFixedChargeSkillDamageBonus(AttackData? attackData)
    {
        const float OfTimeRatio = 0.5f;
        if (
            !IsSkillAttackData(attackData)
            || AttributeSystem is not { ChargeFixedUnitTimeSeconds: > 0, ChargeSkillDamageFromTimeRatio: true } stats
            || ChargeTime <= 0
        )
            return;
        AddForOneUse(
            attackData,
            FixedChargeSkillDamageBonusSource,
            BonusType.PercentDamage,
            (stats.ChargeFixedUnitTimeSeconds / ChargeTime - 1) * OfTimeRatio
        );
    }

    protected void ApplyPerfectChargeSkillDamageBonus(AttackData? attackData)
    {
        if (!pendingPerfectCharge)
            return;
        pendingPerfectCharge = false;
        if (IsSkillAttackData(attackData) && AttributeSystem is { PerfectChargeDamageBonus: > 0 } stats)
            AddForOneUse(attackData, PerfectChargeBonusSource, BonusType.PercentDamage, stats.PerfectChargeDamageBonus);
    }

    protected void ApplyReleaseSkillAttackBonuses(AttackData? attackData)
    {
        if (attackData is not null)
            currentPlayerBlesses.ApplyReleaseSkillAttackBonuses(attackData);
    }

    void EndCasting()
    {
        CurrentState = CharacterState.Idle;
        Animate(CastingAnimID, false);
    }
}
