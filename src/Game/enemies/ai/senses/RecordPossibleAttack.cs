/// <summary>
/// Decides on the first attack that is ready and reaches its target. While it sees nobody, its last decision stays.
/// </summary>
public sealed class RecordPossibleAttack : ActionSO
{
    public override void EnterAction(StateMachine machine)
    {
        Character owner = machine.Owner;
        AIBlackboard known = machine.blackBoard;
        if (known.nearEenmyCharacter is not { } seen)
            return;
        AttackSystem attacks = owner.AttackSystem;
        known.possibleAttack = null;
        if (owner.ThisGrid is not { } own || seen.ThisGrid is not { } target)
            return;
        attacks.GetAvailableActionAttacks(known.Ready);
        foreach (AttackData attack in known.Ready)
            if (!attacks.IsExcludedFromPossibleAttack(attack) && Reaches(owner, attack, own, target))
            {
                known.possibleAttack = attack;
                return;
            }
    }

    /// <summary>Whether the attack that it has decided on would still reach its target.</summary>
    internal static bool StillReaches(StateMachine machine) =>
        machine.blackBoard is { possibleAttack: { } attack, nearEenmyCharacter: { IsDie: false, ThisGrid: { } target } }
        && machine.Owner.ThisGrid is { } own
        && Reaches(machine.Owner, attack, own, target);

    static bool Reaches(Character owner, AttackData attack, Grid from, Grid target) =>
        AttackRange.Reaches(attack.attackRanges, from, target)
        || FullMapAttackRange.IsIncluded(attack.attackRanges) && FullMapAttackRange.ContainsTarget(owner, target);
}
