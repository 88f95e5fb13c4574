/// <summary>
/// What a status does to its carrier when the first condition brings it, and when the last one is gone.
/// </summary>
public partial class ConditionHandler
{
    /// <summary>The source of the attack that poison takes away.</summary>
    public static readonly object PoisonAttackDebuffSource = new();

    /// <summary>
    /// While any of these bits is set, an enemy's AI stays off.
    /// </summary>
    const int Helpless = 1 << (int)StatusType.Stun | 1 << (int)StatusType.Freeze | 1 << (int)StatusType.Groggy;

    // One bit for each status whose reaction has run.
    int _statuses;
    /// <summary>
    /// Keeps OnDisableAI and OnEnableAI paired when several helpless statuses overlap.
    /// </summary>
    bool _isAIDisabled;

    bool IsDeadEnemy => Owner is Enemy { IsDie: true };

    void ReactToStatuses()
    {
        // A reaction can bring or end conditions itself, so look again after each.
        while (Statuses() is var now && now != _statuses)
        {
            // New statuses go before ended ones. If a freeze comes as a stun ends, the helpless
            // bits never all clear, so the AI isn't switched on in between.
            int entered = now & ~_statuses,
                changed = entered != 0 ? entered : _statuses & ~now;
            // Takes the lowest set bit. From 0b0001 to 0b0110 the steps are: enter 0b0010, enter
            // 0b0100, leave 0b0001.
            int bit = changed & -changed;
            // Flipped before the reaction, so a nested call doesn't run it again, and Enter and
            // Leave test the new state.
            _statuses ^= bit;
            var status = (StatusType)int.TrailingZeroCount(bit);
            if (entered != 0)
                Enter(status);
            else
                Leave(status);
        }
    }

    /// <summary>
    /// Several conditions of one status give one bit. Status values must stay below 32, since an
    /// int shift uses only the low five bits of its count.
    /// </summary>
    int Statuses()
    {
        int all = 0;
        foreach (ActiveCondition condition in _active)
            if (condition.Data.statusTypeToApply is not StatusType.None and var status)
                all |= 1 << (int)status;
        return all;
    }

    void Enter(StatusType status)
    {
        // The freeze has no case below; its animator is stopped by ShowHelplessness within
        // Interrupt.
        if (status is StatusType.Stun or StatusType.Freeze or StatusType.Groggy && !IsDeadEnemy)
            Interrupt();
        switch (status)
        {
            case StatusType.Charm when Owner is Enemy enemy:
                // It fights its own side, and both sides can hit it.
                enemy.AttackSystem.ChangeFaction(Faction.Player);
                enemy.HealthSystem.ChangeFaction(Faction.Neutral);
                // Forgets whom it was after before it changed sides.
                enemy.aiMachine.blackBoard.nearEenmyCharacter = null;
                enemy.aiMachine.blackBoard.ClearLastSeenEnemy();
                break;
            case StatusType.Groggy when !IsDeadEnemy && Owner.Animator.HasParameter("GroggyTrigger"):
                Owner.Animator.SetTrigger("GroggyTrigger");
                break;
            case StatusType.Bleed:
                // Taken off first, so the handler is never attached twice.
                Owner.MoveSystem.OnMoveEnd -= BleedOnMove;
                Owner.MoveSystem.OnMoveEnd += BleedOnMove;
                break;
            // The entry of grade 0 sets the attack loss, whatever the grade of the poison. Further
            // poisons don't deepen it, as Enter runs only for the first.
            case StatusType.Poison when Find(status, grade: 0) is { } poison:
                Stats.AddModifier(
                    poison.statToModify,
                    new(poison.statValue, poison.modifierType, PoisonAttackDebuffSource, StatModifierLayer.Run)
                );
                break;
        }
        if (_isAIDisabled || (_statuses & Helpless) == 0 || Owner is not Enemy thinking)
            return;
        _isAIDisabled = true;
        thinking.aiMachine.OnDisableAI();
    }

    void Leave(StatusType status)
    {
        switch (status)
        {
            case StatusType.Freeze:
                // Undoes the 0 that ShowHelplessness has set.
                Owner.Animator.Speed = 1;
                if (!IsDeadEnemy)
                    Owner.ResetToIdleAnimation();
                break;
            case StatusType.Charm when Owner is Enemy enemy:
                enemy.AttackSystem.ChangeFaction(Faction.Enemy);
                enemy.HealthSystem.ChangeFaction(Faction.Enemy);
                break;
            case StatusType.Groggy:
                Owner.SetGroggyAnimation(false);
                break;
            case StatusType.Bleed:
                Owner.MoveSystem.OnMoveEnd -= BleedOnMove;
                break;
            case StatusType.Poison:
                Stats.RemoveAllModifiersFromSource(PoisonAttackDebuffSource);
                break;
        }
        // A stun that ends during a freeze leaves the AI off until the freeze ends too.
        if (!_isAIDisabled || (_statuses & Helpless) != 0)
            return;
        _isAIDisabled = false;
        (Owner as Enemy)?.aiMachine.OnEnableAI();
    }

    /// <summary>The frozen stay still and the dazed sway, also after their animator was reset.</summary>
    internal void ShowHelplessness()
    {
        if (HasStatus(StatusType.Freeze))
            Owner.Animator.Speed = 0;
        if (HasStatus(StatusType.Groggy))
            Owner.SetGroggyAnimation(true);
    }

    void Interrupt()
    {
        Owner.CancelCurrentAction();
        Owner.ResetToIdleAnimation();
        Owner.ResetAnimatorToIdle(true);
        Owner.ResetColorInstant();
        // Comes after the resets, so that they can't undo the stopped or swaying animation.
        ShowHelplessness();
        (Owner as Enemy)?.aiMachine.SetActionInProgress(false);
    }

    /// <summary>Whoever stands still doesn't bleed.</summary>
    void BleedOnMove(Character mover, Grid reached)
    {
        if (mover != Owner)
            return;
        // A copy, because the damage can change _active during the loop.
        foreach (ActiveCondition condition in _active.ToArray())
        {
            // Asked before each condition, since the previous one may have killed the carrier.
            if (mover.CurrentHp < 1 || IsDeadEnemy)
                return;
            if (
                condition.Data.statusTypeToApply != StatusType.Bleed
                || condition.Data.ValueAt(condition.Grade) is not { } rate
            )
                continue;
            // Each bleeding condition hits with the current attack of its own caster; without a
            // caster it does nothing.
            if (condition.OwnerCharacter is { AttributeSystem: var stats } caster)
                ConditionDotDamageInfo.Apply(mover, caster, OfAttack(stats, rate), condition.Data, condition.Grade);
        }
    }

    /// <summary>
    /// Rounded before it is scaled, with halves going to the even number: a rate of 0.25 at 50
    /// attack gives 12.5 and so 12.
    /// </summary>
    static int OfAttack(AttributeSystem stats, float rate) =>
        stats.ScaleDebuffDotDamage((int)MathF.Round(rate * stats.GetCalculateStat(StatType.Attack)));
}
