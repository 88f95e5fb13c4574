/// <summary>
/// Puts down a saw through the summoner on a critical hit, and makes enemies bleed when a saw hits
/// them. The base class leads critical hits to Answer, while Cut listens to hits by itself.
/// </summary>
public sealed class SawbladeTrapBuff : BlessBuff
{
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSawbladeTrapEffect(player, instance, attacksByGrade);
}

/// <summary>Critical hits put down saws, which make enemies bleed.</summary>
public sealed class ActiveSawbladeTrapEffect(Player player, BlessInstance instance, AttacksByGrade attacks)
    : CriticalAnswer(player, instance)
{
    readonly Summoner _summoner = new(player, instance);

    protected override void Begin()
    {
        // Must stay, since only the bleeding and the cleaning up are added here.
        base.Begin();
        OnHit(Cut);
        AtEnd(_summoner.CleanUp);
    }

    /// <summary>
    /// A chance of 1 makes the answer certain.
    /// </summary>
    protected override void RecalculateStats() => Chance = 1;

    /// <summary>
    /// Covers the saws of all grades. Cut relies on it as well, to pick out the saws' hits.
    /// </summary>
    protected override bool IsOwn(AttackData? attack) => attacks.Has(attack);

    protected override void Answer(Enemy enemy, IDamageable struck, DamageInfo hit) =>
        _summoner.Bring((strength, _) => _summoner.Use(attacks.For(Instance), strength));

    void Cut(IDamageable? target, DamageInfo hit)
    {
        if (IsOwn(hit.AttackData))
            EnemyOf(target)
                ?.ConditionHandler.AddEffect(StatusType.Bleed, Instance.GetGradeForTag(BlessTag.Time), Hero, this);
    }
}
