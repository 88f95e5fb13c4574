public sealed class VampiricFangsBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveVampiricFangsEffect(player, instance);
}

/// <summary>Every so many kills heal.</summary>
public sealed class ActiveVampiricFangsEffect(Player player, BlessInstance instance) : BlessingEffect(player, instance)
{
    const float HealPart = 0.1f;
    const int MostSaved = 9999;

    readonly StackCounter _kills = new(player, instance);
    float _killThreshold;

    protected override void Begin()
    {
        _kills.Restore(MostSaved);
        OnHit(MaybeFeed);
    }

    protected override void RecalculateStats() => Keep(BlessTag.Scale, ref _killThreshold);

    void MaybeFeed(IDamageable? target, DamageInfo hit)
    {
        if (target is not { Faction: Faction.Enemy, IsHittable: false })
            return;
        _kills.Gain();
        if (_kills.Count < (int)_killThreshold)
            return;
        Hero.HealthSystem.Heal(Hero.HealthSystem.GetAmountFromMaxHpPercent(HealPart));
        FlashIcon();
        _kills.Lose();
    }
}
