/// <summary>
/// Lets a summoned mandrake use its attack when a condition hurts an enemy and the roll succeeds.
/// The summoner is cleaned up when the effect ends.
/// </summary>
public sealed class MandrakeBuff : BlessBuff
{
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveMandrakeEffect(player, instance, attacksByGrade);
}

/// <summary>When burning, bleeding or poison hurts an enemy, a mandrake may wake up and scream.</summary>
public sealed class ActiveMandrakeEffect(Player player, BlessInstance instance, AttacksByGrade attacks)
    : BlessingEffect(player, instance)
{
    readonly Summoner _summoner = new(player, instance);
    float _chance;

    protected override void Begin()
    {
        // The arguments are dropped because the scream isn't aimed at the enemy that was hurt.
        OnConditionHurts((_, _, _) => MaybeWake());
        AtEnd(_summoner.CleanUp);
    }

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    void MaybeWake()
    {
        if (Rolls(_chance))
            InTurn(() =>
            {
                // The attack for the grade is chosen when the summoner calls back, not when the
                // roll is made.
                _summoner.Bring((strength, _) => _summoner.Use(attacks.For(Instance), strength));
                FlashIcon();
            });
    }
}
