public sealed class VampiricFangsBuff : BlessBuff
{
    /// <summary>The part of all life that is healed.</summary>
    public required float healPart;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveVampiricFangsEffect(player, instance, this);
}

/// <summary>Every so many kills heal.</summary>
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
        // An enemy who can't be hit again has fallen.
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
