using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// The hero charges its skill while a press is held, and lets it go with all that the charge has earned.
/// <see cref="SkillCharge"/> counts the charge and calls <see cref="StartCasting"/>, and at its end
/// <see cref="PerformSkillActionFromCasting"/> or <see cref="CancelCasting"/>. Whoever holds a press for something else
/// overrides these three, as a <see cref="ChannellingPlayer"/> does.
/// </summary>
public partial class Player
{
    public AttackData? chargeAttack;

    /// <summary>The attacks that it lets go after the second stage, the third one, and so on.</summary>
    public List<AttackData> extraChargeAttacks = [];

    /// <summary>
    /// The cells that the skill reaches while the hero looks up. Empty if it finds its target itself.
    /// </summary>
    public Vector2Int[] chargeReach = [];

    /// <summary>Raised when a charge was let go too early.</summary>
    public event Action? FizzledOut;

    /// <summary>How many presses in a row were held and brought nothing: no step, no skill.</summary>
    public int HeldInVain { get; private set; }

    /// <summary>How far a charge can grow: a stage for each attack, and those that blessings add.</summary>
    public int ChargeStages => extraChargeAttacks.Count + 1 + Math.Max(AttributeSystem.Tuning.ChargeStageExtraCount, 0);

    /// <summary>Whether holding charges a skill.</summary>
    public virtual bool UsesActiveSkillChargeBar => true;

    /// <summary>
    /// Whether he does anything for as long as a press is held: charges a skill, or attacks. Else a press is a tap,
    /// however long it was.
    /// </summary>
    public virtual bool CanHold => true;

    /// <summary>Some heroes spend something on their skill. Without that, holding brings nothing.</summary>
    public virtual bool HasWhatSkillNeeds => true;

    /// <summary>The hero charges, and hasn't let go yet.</summary>
    public bool IsChargingActiveSkill => UsesActiveSkillChargeBar && thisController.isCharging;

    /// <summary>The hero charges, or is about to let go.</summary>
    public bool IsHoldingActiveSkill =>
        UsesActiveSkillChargeBar && (thisController.isCharging || CurrentState == CharacterState.Casting);

    /// <summary>The press is held to charge, but the hero is still busy with a step or a blow.</summary>
    public bool WaitsToCharge =>
        UsesActiveSkillChargeBar
        && HasWhatSkillNeeds
        && thisController.IsHolding
        && CurrentState is CharacterState.Attacking or CharacterState.Moving
        && !KarmaManager.Instance.IsActiveSkillUseBlocked;

    /// <summary>
    /// Whether the hero is attacking for as long as the press is held, as some do in place of a charge.
    /// </summary>
    public virtual bool IsHoldChannelActive => false;

    /// <summary>Whether the skill would hit a foe if it were let go now.</summary>
    public bool ReachesFoe =>
        !ReachNow.Any()
        || ReachNow.Any(offset =>
            GridQuery.GetLocalDirectionalGrid(ThisGrid, offset, Direction)?.GridEntity is Enemy { IsDie: false }
        );

    /// <summary>As <see cref="chargeReach"/>, but of the skill as strong as it is now.</summary>
    protected internal virtual IEnumerable<Vector2Int> ReachNow =>
        thisController.Skill.Attack is { colliderData.colliderShape: ColliderShapeType.Circle } later
        && extraChargeAttacks.Contains(later)
            ? CellsOf(later)
            : chargeReach;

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
            MarkPendingPerfectCharge(false);
            return;
        }
        EndCasting();
        AddSkillBonuses(attackData, chargeSkillLevel);
        Release(attackData, onAttackStart, onAttackComplete);
    }

    public AttackData? GetChargeAttack(int level) =>
        level <= 1 || extraChargeAttacks.Count == 0
            ? chargeAttack
            : extraChargeAttacks[Math.Min(level - 2, extraChargeAttacks.Count - 1)];

    /// <summary>
    /// Shows that the charge was let go too early: bar and ring run out, and it ends in a puff. Otherwise the player
    /// would wonder whether the press was noticed at all. That also goes for a press that was over before the hero
    /// could begin to charge, since a blow, a step or a stun kept him.
    /// </summary>
    public virtual void FizzleOut()
    {
        if (!UsesActiveSkillChargeBar)
            return;
        HeldInVain++;
        ShowInVain();
        chargeBar.RunOut();
        FizzledOut?.Invoke();
    }

    /// <summary>The cells on which that attack strikes a foe. It must be a circle around the hero.</summary>
    protected static IEnumerable<Vector2Int> CellsOf(AttackData circle)
    {
        const float HalfFoe = 0.4f;
        float radius = circle.colliderData.colliderRange / 2;
        int most = (int)(radius + HalfFoe);
        for (int x = -most; x <= most; x++)
        for (int y = -most; y <= most; y++)
            if ((x, y) != (0, 0) && new Vector2(Near(x), Near(y)).Length() <= radius)
                yield return new(x, y);

        static float Near(int cells) => Math.Max(Math.Abs(cells) - HalfFoe, 0);
    }

    /// <summary>Uses the skill, which has all its bonuses by now.</summary>
    protected virtual void Release(AttackData? attack, Action? onAttackStart, Action? onAttackComplete)
    {
        HideChargeBar(true);
        PerformAttackAction(attack, onAttackStart, onAttackComplete);
    }

    /// <summary>
    /// Ends the charge because the hero lacks something that the skill needs, and lets the player hear it.
    /// </summary>
    protected void RefuseSkill()
    {
        CancelCasting();
        MarkPendingPerfectCharge(false);
        HeldInVain++;
        Sfx.Play(SfxId.UI_Error);
    }

    protected void AdvanceCombatRoomFromEntryForSkillCharge() =>
        GameManager.Instance.TryAdvanceCombatRoomFromEntryToActive(GameManager.SkillCharge);

    /// <summary>Shows and lets hear that nothing comes of a press.</summary>
    void ShowInVain()
    {
        const float Soft = 0.6f;
        Pool.Get(ChildTransform.Need<FallSigns>().dust, Object.Position);
        Sfx.Play(SfxId.UI_Cancel, Soft);
    }

    void EndCasting()
    {
        CurrentState = CharacterState.Idle;
        Animate(CastingAnimID, false);
    }
}
