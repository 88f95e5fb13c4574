public sealed class MandrakeBuff : BlessBuff
{
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveMandrakeEffect(player, instance, attacksByGrade);
}

/// <summary>What burns, bleeds or poisons a foe may wake a mandrake, and it screams.</summary>
public sealed class ActiveMandrakeEffect(Player player, BlessInstance instance, AttacksByGrade attacks)
    : BlessingEffect(player, instance)
{
    readonly Summoner _summoner = new(player, instance);
    float _chance;

    protected override void Begin()
    {
        OnConditionHurts((_, _, _) => MaybeWake());
        AtEnd(_summoner.CleanUp);
    }

    protected override void RecalculateStats() => _chance = ValueOf(BlessTag.Chance);

    void MaybeWake()
    {
        if (Rolls(_chance))
            InTurn(() =>
            {
                _summoner.Bring((strength, _) => _summoner.Use(attacks.For(Instance), strength));
                FlashIcon();
            });
    }
}
