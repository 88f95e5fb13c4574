public sealed class SoulTrackerCloakBuff : BlessBuff
{
    public required AttacksByGrade attacks;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSoulTrackerCloakEffect(player, instance, attacks);
}

/// <summary>
/// After a certain number of critical hits, cloaks fall on all enemies around the last one that was hit.
/// </summary>
public sealed class ActiveSoulTrackerCloakEffect(Player player, BlessInstance instance, AttacksByGrade attacks)
    : BlessingEffect(player, instance)
{
    readonly StackCounter _hits = new(player, instance);
    int _threshold,
        _range;

    protected override void Begin()
    {
        _hits.Restore(int.MaxValue);
        OnCriticalHit(Count);
    }

    protected override void RecalculateStats()
    {
        _threshold = CountOf(BlessTag.Chance);
        _range = CountOf(BlessTag.Scale);
    }

    void Count(IDamageable? target, DamageInfo hit)
    {
        // The blessing's own strikes don't count.
        if (attacks.Has(hit.AttackData) || target is not { IsHittable: true } || EnemyOf(target) is not { } struck)
            return;
        _hits.Gain();
        if (_hits.Count < _threshold)
            return;
        FallAround(struck);
        _hits.Lose();
    }

    /// <summary>The enemy that was hit is spared, unless it is alone.</summary>
    void FallAround(Enemy struck)
    {
        List<GridEntity> others = [];
        foreach (Grid cell in new CellSquare(struck.ThisGrid, _range))
            if (cell.GridEntity is Enemy near && near != struck && CombatTargets.IsFoe(near) && !others.Contains(near))
                others.Add(near);
        if (others.Count == 0)
            others.Add(struck);
        foreach (GridEntity one in others)
            Hero.AttackSystem.GenerateAttack(attacks.For(Instance), Hero, targetingResult: new([one]));
        FlashIcon();
    }
}
