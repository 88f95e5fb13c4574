using Engine;

/// <summary>
/// Runs the effects that the worn pieces have in a fight, for one hero. <see cref="WornEffect.Of"/> knows them all.
/// </summary>
public sealed class EquipmentSpecialEffectRuntime
{
    readonly EquipmentManager _equipment;
    readonly List<WornEffect> _effects = [];
    readonly ConditionalBonuses _bonuses;
    float _totalShieldPercent;

    public EquipmentSpecialEffectRuntime(EquipmentManager equipment, Player player)
    {
        _equipment = equipment;
        Hero = player;
        _bonuses = new(player, _effects);
        Storm = new(player);
        Gust = new(player);
    }

    public Player Hero { get; }

    /// <summary>One storm and one gust, whichever piece calls them.</summary>
    internal CriticalStorm Storm { get; }
    internal CriticalGust Gust { get; }

    /// <summary>The part of the hero's shield that comes from his equipment.</summary>
    public int EquipmentShieldContribution { get; private set; }

    public void SetEquipmentShieldContribution(int amount) => EquipmentShieldContribution = Math.Max(0, amount);

    public void Bind()
    {
        Hero.HealthSystem.OnHealthChanged += HealthChanged;
        Hero.HealthSystem.OnShieldChanged += ShieldChanged;
        Hero.AttributeSystem.OnMaxHpCalculated += MaximumChanged;
        Hero.AttackSystem.onAttackHit += Hit;
        Hero.AttackSystem.onBeforeAttackApplied += Storm.MakeCritical;
        RefreshAll();
    }

    /// <summary>Called when other pieces are worn, or when their effects have changed.</summary>
    public void RefreshAll()
    {
        Gather();
        _bonuses.Refresh(isForced: true);
        Gust.Refresh();
        SyncShield();
    }

    public int ComputeEquipmentShieldTarget() =>
        _totalShieldPercent > 0
            ? (int)MathF.Round(Hero.AttributeSystem.GetCalculateStat(StatType.Hp) * _totalShieldPercent)
            : 0;

    /// <summary>Runs the effects that any hit of a normal attack or a skill may cause.</summary>
    public void HandleAttackEffectTriggers(IDamageable? target, in DamageInfo hit)
    {
        if (!IsOwnAttack(hit))
            return;
        // Counted by index, since a hit may end the hero's life, and that empties the list.
        for (int i = 0; i < _effects.Count; i++)
            _effects[i].Struck(target);
    }

    public void Cleanup()
    {
        // Set first, or the shield would be filled up with the part that it is losing.
        _totalShieldPercent = 0;
        EquipmentShieldContribution = 0;
        _effects.Clear();
        Hero.HealthSystem.OnHealthChanged -= HealthChanged;
        Hero.HealthSystem.OnShieldChanged -= ShieldChanged;
        Hero.AttackSystem.onAttackHit -= Hit;
        Hero.AttackSystem.onBeforeAttackApplied -= Storm.MakeCritical;
        Storm.Forget();
        Gust.End();
        AttributeSystem stats = Hero.AttributeSystem;
        stats.OnMaxHpCalculated -= MaximumChanged;
        if (!Hero.IsAlive)
            return;
        stats.BeginBatchUpdate();
        _bonuses.Remove();
        stats.EndBatchUpdate();
        SyncShield();
    }

    void Gather()
    {
        _effects.Clear();
        foreach (EquipmentInstance piece in _equipment.EquippedItems.Values)
        foreach (
            IGrouping<EquipmentSpecialEffectType, EquipmentSubOption> alike in piece
                .GetUnlockedSpecialEffectSubOptions()
                .GroupBy(static option => option.specialEffectType)
        )
            _effects.Add(WornEffect.Of(new(this, piece, [.. alike])));
        _totalShieldPercent = _effects.Sum(static effect => effect.ShieldPart);
        if (!_effects.Exists(static effect => effect is StormEffect))
            Storm.Forget();
        if (!_effects.Exists(static effect => effect is GustEffect))
            Gust.End();
    }

    void HealthChanged(int current, int previous, int maximum) => _bonuses.Refresh(isForced: false);

    void ShieldChanged(int shield) => _bonuses.Refresh(isForced: false);

    void MaximumChanged(float maximum) => _bonuses.Refresh(isForced: false);

    void Hit(IDamageable? target, DamageInfo hit)
    {
        HandleAttackEffectTriggers(target, hit);
        if (!hit.IsCritical || !IsOwnAttack(hit))
            return;
        for (int i = 0; i < _effects.Count; i++)
            _effects[i].StruckCritically(hit);
    }

    void SyncShield()
    {
        if (Hero.HealthSystem.CurrentHp > 0)
            KarmaManager.Instance.ReapplySessionShield(Hero, refillLayersToTarget: true);
    }

    static bool IsOwnAttack(in DamageInfo hit) => hit.IsPlayerNormalAttack || hit.IsPlayerSkillAttack;
}
