public sealed class VampiricFangsBuff : BlessBuff
{
    /// <summary>The life that is healed, as a fraction of the maximum.</summary>
    public required float healPart;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveVampiricFangsEffect(player, instance, this);
}

/// <summary>Heals the hero after a certain number of kills.</summary>
public sealed class ActiveVampiricFangsEffect(Player player, BlessInstance instance, VampiricFangsBuff buff)
    : BlessingEffect(player, instance)
{
    const int MostSaved = 9999;

    readonly StackCounter _kills = new(player, instance);
    int _killThreshold;

    protected override void Begin()
    {
        _kills.Restore(MostSaved);
        OnHit(MaybeFeed);
    }

    protected override void RecalculateStats() => _killThreshold = CountOf(BlessTag.Scale);

    void MaybeFeed(IDamageable? target, DamageInfo hit)
    {
        // An enemy that can't be hit any more has died from this hit.
        if (target is not { Faction: Faction.Enemy, IsHittable: false })
            return;
        _kills.Gain();
        if (_kills.Count < _killThreshold)
            return;
        Hero.HealthSystem.Heal(Hero.HealthSystem.GetAmountFromMaxHpPercent(buff.healPart));
        FlashIcon();
        _kills.Lose();
    }
}
