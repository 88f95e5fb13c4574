/*
 * Answers the end of a condition that the hero caused with an attack on the enemy's cell, by
 * listening to the shared event for removed conditions.
 */
using System.Numerics;

public sealed class EmberBuff : BlessBuff
{
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveEmberEffect(player, instance, attacksByGrade);
}

/// <summary>When a condition that the hero has put on an enemy ends, it may go off in a last burst.</summary>
public sealed class ActiveEmberEffect(Player player, BlessInstance instance, AttacksByGrade attacks)
    : BlessingEffect(player, instance)
{
    float _triggerChance;

    protected override void Begin()
    {
        EventManager events = EventManager.Instance;
        Listen(() => events.OnStatusEffectRemoved += MaybeFlare, () => events.OnStatusEffectRemoved -= MaybeFlare);
    }

    protected override void RecalculateStats() => _triggerChance = ValueOf(BlessTag.Chance);

    void MaybeFlare(Character target, Character? caster, ConditionData condition, int grade, object? source)
    {
        // HasEnded stops a call that still arrives after the effect is over, as can happen if it
        // ends while the event is being raised. The roll comes last, so it is made only for living
        // enemies and the hero's own conditions.
        if (HasEnded || caster != Hero || target is not Enemy { IsDie: false } enemy || !Rolls(_triggerChance))
            return;
        // The cell is read before the attack waits for its turn, so the burst stays here even if
        // the enemy moves on.
        Vector3 place = CellOf(enemy);
        InTurn(() =>
        {
            Hero.AttackSystem.GenerateAttack(attacks.For(Instance), Hero, targetingResult: new([place]));
            FlashIcon();
        });
    }
}
