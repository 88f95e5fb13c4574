using Engine;
using static EquipmentSpecialEffectType;

/// <summary>
/// Runs the effects that the worn pieces have in a fight, for one hero. Each effect flashes the picture of its piece.
/// </summary>
public sealed class EquipmentSpecialEffectRuntime
{
    readonly EquipmentManager _equipment;
    readonly Player _player;
    readonly List<WornEffect> _effects = [];
    readonly ConditionalBonuses _bonuses;
    readonly CriticalStorm _storm;
    readonly CriticalGust _gust;
    float _totalShieldPercent;

    public EquipmentSpecialEffectRuntime(EquipmentManager equipment, Player player)
    {
        _equipment = equipment;
        _player = player;
        _bonuses = new(player, _effects);
        _storm = new(player);
        _gust = new(player);
    }

    /// <summary>The part of the hero's shield that comes from his equipment.</summary>
    public int EquipmentShieldContribution { get; private set; }

    public void SetEquipmentShieldContribution(int amount) => EquipmentShieldContribution = Math.Max(0, amount);

    public void Bind()
    {
        _player.HealthSystem.OnHealthChanged += HealthChanged;
        _player.HealthSystem.OnShieldChanged += ShieldChanged;
        _player.AttributeSystem.OnMaxHpCalculated += MaximumChanged;
        _player.AttackSystem.onAttackHit += Hit;
        _player.AttackSystem.onBeforeAttackApplied += _storm.MakeCritical;
        RefreshAll();
    }

    /// <summary>Called when other pieces are worn, or when their effects have changed.</summary>
    public void RefreshAll()
    {
        Gather();
        _bonuses.Refresh(isForced: true);
        _gust.Refresh();
        SyncShield();
    }

    public int ComputeEquipmentShieldTarget() =>
        _totalShieldPercent > 0
            ? (int)MathF.Round(_player.AttributeSystem.GetCalculateStat(StatType.Hp) * _totalShieldPercent)
            : 0;

    /// <summary>Runs the effects that any hit of a normal attack or a skill may cause.</summary>
    public void HandleAttackEffectTriggers(IDamageable? target, in DamageInfo hit)
    {
        if (!IsOwnAttack(hit))
            return;
        // Counted by index, since a hit may end the hero's life, and that empties the list.
        for (int i = 0; i < _effects.Count; i++)
            if (_effects[i].Type == OnAttackApplyConditionChance)
                GiveCondition(_effects[i], target);
            else if (_effects[i].Type == OnNormalAttackHealChance)
                Heal(_effects[i]);
    }

    public void Cleanup()
    {
        // Set first, or the shield would be filled up with the part that it is losing.
        _totalShieldPercent = 0;
        EquipmentShieldContribution = 0;
        _effects.Clear();
        _player.HealthSystem.OnHealthChanged -= HealthChanged;
        _player.HealthSystem.OnShieldChanged -= ShieldChanged;
        _player.AttackSystem.onAttackHit -= Hit;
        _player.AttackSystem.onBeforeAttackApplied -= _storm.MakeCritical;
        _storm.Forget();
        _gust.End();
        AttributeSystem stats = _player.AttributeSystem;
        stats.OnMaxHpCalculated -= MaximumChanged;
        if (!_player.IsAlive)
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
        foreach (EquipmentSubOption option in piece.Data.subOptions)
        {
            if (option.specialEffectType == None || !piece.IsSubOptionUnlocked(option))
                continue;
            WornEffect? known = _effects.Find(effect =>
                effect.Piece == piece && effect.Type == option.specialEffectType
            );
            if (known is null)
            {
                known = new(piece, option.specialEffectType);
                _effects.Add(known);
            }
            known.Add(option);
        }
        _totalShieldPercent = _effects.Sum(static effect => effect.Type == MaxHpShieldPercent ? effect.Value : 0);
        if (!_effects.Exists(static effect => effect.Type == OnCriticalGrantNextAttackCritical))
            _storm.Forget();
        if (!_effects.Exists(static effect => effect.Type == OnCriticalTimedStatBuff))
            _gust.End();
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
            if (_effects[i].Type == OnCriticalGrantNextAttackCritical)
                CallStorm(_effects[i], hit);
            else if (_effects[i].Type == OnCriticalTimedStatBuff)
                BeginGust(_effects[i]);
    }

    void GiveCondition(WornEffect effect, IDamageable? target)
    {
        if (
            !Happens(effect.Chance)
            || target?.Object.Get<Character>() is not { ConditionHandler: var conditions } struck
        )
            return;
        if (struck.HealthSystem.Faction != Faction.Enemy || effect.Condition is not { } condition)
            return;
        if (condition.statusTypeToApply == StatusType.Freeze && struck is EnemyBoss)
            return;
        conditions.AddEffect(condition, _player, effect.Piece, 0);
        Flash(effect);
    }

    void Heal(WornEffect effect)
    {
        if (
            !Happens(effect.Chance)
            || _player.HealthSystem.GetAmountFromMaxHpPercent(effect.HealPart) is not (> 0 and var amount)
        )
            return;
        _player.HealthSystem.Heal(amount);
        Flash(effect);
    }

    void CallStorm(WornEffect effect, in DamageInfo hit)
    {
        if (_storm.TryCall(hit, effect.StormSeconds))
            Flash(effect);
    }

    void BeginGust(WornEffect effect)
    {
        if (effect.Value <= 0 || !_player.IsActive)
            return;
        _gust.Begin(effect.Value, effect.GustSeconds);
        Flash(effect);
    }

    void SyncShield()
    {
        if (_player.HealthSystem.CurrentHp > 0)
            KarmaManager.Instance.ReapplySessionShield(_player, refillLayersToTarget: true);
    }

    static bool IsOwnAttack(in DamageInfo hit) => hit.IsPlayerNormalAttack || hit.IsPlayerSkillAttack;

    static void Flash(WornEffect effect) =>
        EventManager.Instance.OnBlessingEffectActivated?.Invoke(effect.Piece.Data.itemIcon);

    static bool Happens(float chance) => Game.Of<IChance>().NextDouble() < chance;
}
