/// <summary>
/// What a status does to its carrier when the first condition brings it, and when the last one is gone.
/// </summary>
/// <param name="active">The conditions of the carrier.</param>
sealed class StatusReactions(Character carrier, List<ActiveCondition> active)
{
    const int Helpless = 1 << (int)StatusType.Stun | 1 << (int)StatusType.Freeze | 1 << (int)StatusType.Groggy;

    // One bit for each status whose reaction has run.
    int _statuses;
    bool _isHeld;

    bool IsDeadEnemy => carrier is Enemy { IsDie: true };

    /// <summary>Called whenever a condition has come or gone.</summary>
    public void React()
    {
        // A reaction can bring or end conditions itself, so look again after each.
        for (int now = Statuses(); now != _statuses; now = Statuses())
            ReactToOne(now);
    }

    /// <summary>Reacts to one status that has come, or else to one that has gone.</summary>
    void ReactToOne(int now)
    {
        int entered = now & ~_statuses,
            left = _statuses & ~now;
        bool hasEntered = entered != 0;
        var status = (StatusType)int.TrailingZeroCount(hasEntered ? entered : left);
        _statuses ^= 1 << (int)status;
        if (hasEntered)
            Enter(status);
        else
            Leave(status);
        HoldMind();
    }

    int Statuses()
    {
        int all = 0;
        foreach (ActiveCondition condition in active)
            if (condition.Data.statusTypeToApply is not StatusType.None and var status)
                all |= 1 << (int)status;
        return all;
    }

    void Enter(StatusType status)
    {
        if (status is StatusType.Stun or StatusType.Freeze or StatusType.Groggy && !IsDeadEnemy)
            Interrupt();
        switch (status)
        {
            case StatusType.Charm when carrier is Enemy enemy:
                // The charmed fight their own side, and both sides can hit them.
                enemy.AttackSystem.ChangeFaction(Faction.Player);
                enemy.HealthSystem.ChangeFaction(Faction.Neutral);
                enemy.aiMachine.blackBoard.nearEenmyCharacter = null;
                enemy.aiMachine.blackBoard.ClearLastSeenEnemy();
                break;
            case StatusType.Groggy when !IsDeadEnemy && carrier.Animator.HasParameter("GroggyTrigger"):
                carrier.Animator.SetTrigger("GroggyTrigger");
                break;
            case StatusType.Bleed:
                carrier.MoveSystem.OnMoveEnd += BleedOnMove;
                break;
            case StatusType.Poison:
                ConditionData poison = ConditionHandler.Find(status, grade: 0)!; // Known in all grades.
                carrier.AttributeSystem.AddModifier(
                    poison.statToModify,
                    new(
                        poison.statValue,
                        poison.modifierType,
                        ConditionHandler.PoisonAttackDebuffSource,
                        StatModifierLayer.Run
                    )
                );
                break;
        }
    }

    void Leave(StatusType status)
    {
        switch (status)
        {
            case StatusType.Freeze:
                carrier.Animator.Speed = 1;
                if (!IsDeadEnemy)
                    carrier.ResetToIdleAnimation();
                break;
            case StatusType.Charm when carrier is Enemy enemy:
                enemy.AttackSystem.ChangeFaction(Faction.Enemy);
                enemy.HealthSystem.ChangeFaction(Faction.Enemy);
                break;
            case StatusType.Groggy:
                carrier.SetGroggyAnimation(false);
                break;
            case StatusType.Bleed:
                carrier.MoveSystem.OnMoveEnd -= BleedOnMove;
                break;
            case StatusType.Poison:
                carrier.AttributeSystem.RemoveAllModifiersFromSource(ConditionHandler.PoisonAttackDebuffSource);
                break;
        }
    }

    /// <summary>An enemy thinks again when nothing holds it any more.</summary>
    void HoldMind()
    {
        bool isHeld = (_statuses & Helpless) != 0;
        if (isHeld == _isHeld)
            return;
        _isHeld = isHeld;
        if (carrier is not Enemy { aiMachine: var mind })
            return;
        if (isHeld)
            mind.OnDisableAI();
        else
            mind.OnEnableAI();
    }

    void Interrupt()
    {
        carrier.BreakOff();
        (carrier as Enemy)?.aiMachine.SetActionInProgress(false);
    }

    /// <summary>Bleeding hurts with each step, and not while the character stands still.</summary>
    void BleedOnMove(Character mover, Grid reached)
    {
        foreach (ActiveCondition condition in active.ToArray())
        {
            if (mover.CurrentHp < 1)
                return;
            ConditionData data = condition.Data;
            if (data.statusTypeToApply != StatusType.Bleed || condition.OwnerCharacter is not { } caster)
                continue;
            if (data.ValueAt(condition.Grade) is not { } rate)
                continue;
            int damage = ConditionDotDamageInfo.OfAttack(caster.AttributeSystem, rate);
            ConditionDotDamageInfo.Apply(mover, caster, damage, data, condition.Grade);
        }
    }
}
