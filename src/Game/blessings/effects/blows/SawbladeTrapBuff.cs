using Engine;

public sealed class SawbladeTrapBuff : BlessBuff
{
    public required AttacksByGrade attacksByGrade;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) => new ActiveSawbladeTrapEffect(player, instance, attacksByGrade);
}

/// <summary>Critical hits lay saws, and whom those cut bleeds.</summary>
public sealed class ActiveSawbladeTrapEffect(Player player, BlessInstance instance, AttacksByGrade attacks) : BlessingEffect(player, instance)
{
    const float Cooldown = 0.3f;

    readonly Summoner _summoner = new(player, instance);
    double _nextTime;

    protected override void Begin()
    {
        OnCriticalHit(Lay);
        OnHit(Cut);
        AtEnd(_summoner.CleanUp);
    }

    protected override void RecalculateStats() { }

    void Lay(IDamageable? target, DamageInfo hit)
    {
        if (attacks.Has(hit.AttackData) || target is not { IsHittable: true } || EnemyOf(target) is null || !Hero.Clock.IsOver(_nextTime)) return;
        _summoner.Bring((strength, _) => _summoner.Use(attacks.For(Instance), strength));
        _nextTime = Hero.Clock.Time + Cooldown;
        FlashIcon();
    }

    void Cut(IDamageable? target, DamageInfo hit)
    {
        if (attacks.Has(hit.AttackData)) EnemyOf(target)?.ConditionHandler?.AddEffect(StatusType.Bleed, Instance.GetGradeForTag(BlessTag.Time), Hero, this);
    }
}
