/*
 * Turns the special effects of worn pieces into stat bonuses, shield, heals, conditions and
 * critical hits. Bind subscribes to the hero's events and Cleanup undoes that; in between,
 * RefreshAll must be called when the worn pieces change, as it rebuilds the list of effects.
 * Changes of life and shield switch the conditional bonuses. Hits roll for the chances and, if
 * critical, arm the next critical or start a timed bonus. Conditional and timed bonuses have
 * separate source objects, so that one kind can be removed without the other.
 */
using System.Collections;
using Engine;
using static EquipmentSpecialEffectType;

/// <summary>
/// What the worn pieces do in a fight, for one hero. It flashes their picture whenever one of them did something.
/// </summary>
public sealed class EquipmentSpecialEffectRuntime(EquipmentManager equipment, Player player)
{
    // What stays as long as something else does, and what ends by itself.
    readonly object _conditionalBuffSource = new(),
        _timedBuffSource = new();
    /// <summary>
    /// One entry for each piece and effect type. Gather replaces the entries, and their IsOn with
    /// them.
    /// </summary>
    readonly List<WornEffect> _effects = [];
    float _totalShieldPercent,
        _gustCriticalDamageBonus;
    bool _isRefreshing,
        _isOutdated,
        _pendingGuaranteedCritical,
        _hasStorm,
        _hasGust;
    /// <summary>
    /// The attack and the wave that armed the critical, so that MakeCritical can pass over them.
    /// </summary>
    AttackData? _stormArmedAttackData;
    int _stormArmedHitWave = -1;
    /// <summary>
    /// A time of the player's clock, shared by all storm pieces.
    /// </summary>
    double _stormReadyAt;
    Routine? _gust;

    /// <summary>As much of the hero's shield comes from here.</summary>
    public int EquipmentShieldContribution { get; private set; }

    public void SetEquipmentShieldContribution(int amount) => EquipmentShieldContribution = Math.Max(0, amount);

    /// <summary>
    /// Needs a Cleanup before it is called again, or each handler would run twice for one event.
    /// </summary>
    public void Bind()
    {
        player.HealthSystem.OnHealthChanged += HealthChanged;
        player.HealthSystem.OnShieldChanged += ShieldChanged;
        player.AttributeSystem.OnMaxHpCalculated += MaximumChanged;
        player.AttackSystem.onAttackHit += Hit;
        player.AttackSystem.onBeforeAttackApplied += MakeCritical;
        RefreshAll();
    }

    /// <summary>Others are worn now, or the same ones do something else.</summary>
    public void RefreshAll()
    {
        Gather();
        // Forced, since Gather has replaced the entries: the bonuses of pieces that are no longer
        // worn must go even if no condition has changed.
        RefreshConditionalModifiers(isForced: true);
        RefreshTimedBuff();
        SyncShield();
    }

    /// <summary>
    /// The total is a part of 1. With 1000 life and a total of 0.15, the target is 150.
    /// </summary>
    public int ComputeEquipmentShieldTarget() =>
        _totalShieldPercent > 0
            ? (int)MathF.Round(player.AttributeSystem.GetCalculateStat(StatType.Hp) * _totalShieldPercent)
            : 0;

    /// <summary>What any hit of the hero may set off.</summary>
    public void HandleAttackEffectTriggers(IDamageable? target, in DamageInfo hit)
    {
        // Damage that is neither a normal attack nor a skill attack sets nothing off.
        if (!hit.IsPlayerNormalAttack && !hit.IsPlayerSkillAttack)
            return;
        // By number: a hit may end the hero's life, and all of this with it.
        for (int i = 0; i < _effects.Count; i++)
            if (_effects[i].Type == OnAttackApplyConditionChance)
                GiveCondition(_effects[i], target);
            else if (_effects[i].Type == OnNormalAttackHealChance)
                Heal(_effects[i]);
    }

    public void Cleanup()
    {
        // First of all, or the shield would be filled up with what it is to lose.
        (_totalShieldPercent, EquipmentShieldContribution) = (0, 0);
        // Also ends a loop over the effects that is still running further up, as it reads the
        // count again on each round.
        _effects.Clear();
        player.HealthSystem.OnHealthChanged -= HealthChanged;
        player.HealthSystem.OnShieldChanged -= ShieldChanged;
        player.AttackSystem.onAttackHit -= Hit;
        player.AttackSystem.onBeforeAttackApplied -= MakeCritical;
        _gust?.Stop();
        (_pendingGuaranteedCritical, _stormReadyAt) = (false, 0);
        AttributeSystem stats = player.AttributeSystem;
        stats.OnMaxHpCalculated -= MaximumChanged;
        // The stats and the shield of a dead hero are left as they are.
        if (!player.IsAlive)
            return;
        stats.BeginBatchUpdate();
        stats.RemoveAllModifiersFromSource(_conditionalBuffSource, emitDirty: false);
        stats.RemoveAllModifiersFromSource(_timedBuffSource, emitDirty: false);
        stats.EndBatchUpdate();
        SyncShield();
    }

    void Gather()
    {
        _effects.Clear();
        foreach (EquipmentInstance piece in equipment.EquippedItems.Values)
        foreach (EquipmentSubOption option in piece.Data.subOptions)
        {
            if (option.specialEffectType == None || !piece.IsSubOptionUnlocked(option))
                continue;
            // Options of the same type on one piece share an entry, and so one roll. Two pieces
            // with that type keep two entries and roll separately.
            WornEffect? known = _effects.Find(effect =>
                effect.Piece == piece && effect.Type == option.specialEffectType
            );
            if (known is null)
                _effects.Add(known = new(piece, option.specialEffectType));
            known.Add(option);
        }
        // Pieces add up: 0.05 and 0.1 give 0.15.
        _totalShieldPercent = _effects.Sum(static effect => effect.Type == MaxHpShieldPercent ? effect.Value : 0);
        (_hasStorm, _hasGust) = (
            _effects.Exists(static effect => effect.Type == OnCriticalGrantNextAttackCritical),
            _effects.Exists(static effect => effect.Type == OnCriticalTimedStatBuff)
        );
        // Without a storm piece, a critical that is armed but not spent is dropped, and so is the
        // wait for the next one.
        if (!_hasStorm)
            (_pendingGuaranteedCritical, _stormReadyAt) = (false, 0);
        if (!_hasGust)
            _gust?.Stop();
    }

    void HealthChanged(int current, int previous, int maximum) => RefreshConditionalModifiers(isForced: false);

    void ShieldChanged(int shield) => RefreshConditionalModifiers(isForced: false);

    void MaximumChanged(float maximum) => RefreshConditionalModifiers(isForced: false);

    /// <summary>
    /// A bonus may change the very ratio that it asks for, and would switch itself on and off for ever. So what changes
    /// meanwhile is looked at once more afterwards, and then it stays.
    /// </summary>
    void RefreshConditionalModifiers(bool isForced)
    {
        if (_isRefreshing)
        {
            // Changing modifiers may raise MaximumChanged, which leads back here. It is only
            // noted, so that a nested pass doesn't remove the modifiers that the outer one is
            // still adding.
            _isOutdated = true;
            return;
        }
        _isRefreshing = true;
        try
        {
            _isOutdated = false;
            SwitchConditional(isForced);
            if (_isOutdated)
                SwitchConditional(isForced: false);
        }
        finally
        {
            // Lowered even after an exception, or all later calls would only make their note and
            // return.
            _isRefreshing = false;
        }
    }

    void SwitchConditional(bool isForced)
    {
        (AttributeSystem stats, HealthSystem health) = (player.AttributeSystem, player.HealthSystem);
        if (!health.IsInitialized)
            return;
        // The cast comes first, as 450 / 1000 in whole numbers would be 0. A maximum of 0 counts
        // as 1, so that nothing is divided by zero.
        float ratio = (float)health.CurrentHp / Math.Max(health.MaxHp, 1);
        bool hasShield = health.CurrentShield > 0,
            isDue = isForced;
        // One switched effect is enough to rebuild the bonuses. If none has switched and nothing
        // is forced, the stats aren't touched.
        foreach (WornEffect effect in _effects)
            if (effect.IsConditional && effect.Wants(ratio, hasShield) is var wanted && wanted != effect.IsOn)
                (effect.IsOn, isDue) = (wanted, true);
        if (!isDue)
            return;
        stats.BeginBatchUpdate();
        // All conditional bonuses share this source, so those that stay on are removed as well and
        // added again below.
        stats.RemoveAllModifiersFromSource(_conditionalBuffSource, emitDirty: false);
        foreach (WornEffect effect in _effects)
            if (effect.IsConditional && effect.IsOn)
                stats.AddModifier(
                    effect.Stat,
                    new(effect.Value, effect.Modifier, _conditionalBuffSource, StatModifierLayer.Run)
                );
        stats.EndBatchUpdate();
    }

    void Hit(IDamageable? target, DamageInfo hit)
    {
        if (hit.Attacker != player.Object)
            return;
        HandleAttackEffectTriggers(target, hit);
        if (!hit.IsCritical || !hit.IsPlayerNormalAttack && !hit.IsPlayerSkillAttack)
            return;
        for (int i = 0; i < _effects.Count; i++)
            if (_effects[i].Type == OnCriticalGrantNextAttackCritical)
                ArmStorm(_effects[i], hit);
            else if (_effects[i].Type == OnCriticalTimedStatBuff)
                BeginGust(_effects[i]);
    }

    void GiveCondition(WornEffect effect, IDamageable? target)
    {
        // The roll comes first. No target, or one without a Character, ends it even after a lucky
        // roll.
        if (
            !Happens(effect.Chance)
            || target?.Object.Get<Character>() is not { ConditionHandler: var conditions } struck
        )
            return;
        // Only enemies are struck. Bosses can't be frozen, though other conditions reach them.
        if (
            struck.HealthSystem.Faction != Faction.Enemy
            || effect.Condition is not { } condition
            || condition.statusTypeToApply == StatusType.Freeze && struck is EnemyBoss
        )
            return;
        conditions.AddEffect(condition, player, effect.Piece, 0);
        Flash(effect);
    }

    void Heal(WornEffect effect)
    {
        // An amount of zero or less neither heals nor flashes.
        if (
            !Happens(effect.Chance)
            || player.HealthSystem.GetAmountFromMaxHpPercent(effect.HealPart) is not (> 0 and var amount)
        )
            return;
        player.HealthSystem.Heal(amount);
        Flash(effect);
    }

    void ArmStorm(WornEffect effect, in DamageInfo hit)
    {
        // Armed at 10 with 5 seconds, it can't be armed again before 15. A second storm piece that
        // has its turn for the same hit meets this wait, too.
        if (player.Clock.Time < _stormReadyAt)
            return;
        (_pendingGuaranteedCritical, _stormArmedAttackData, _stormArmedHitWave) = (
            true,
            hit.AttackData,
            hit.HitWaveSerial
        );
        _stormReadyAt = player.Clock.Time + effect.StormSeconds;
        Flash(effect);
    }

    /// <summary>Not for the wave that has called it: its other hits come a moment later.</summary>
    void MakeCritical(IDamageable? target, AttackInstance attack)
    {
        // An attack that is turned away here leaves the critical armed for a later one.
        if (
            !_pendingGuaranteedCritical
            || !player.IsNormalAttackData(attack.Data) && !player.IsSkillAttackData(attack.Data)
            || target?.Object.GetInParents<Enemy>() is null
        )
            return;
        int wave = player.AttackSystem.ApplyingHitWaveSerial;
        // Number and attack must both match. If wave 7 has armed the critical, the other hits of
        // wave 7 go without it, and wave 8 can take it. A wave of 0 is never taken for the one
        // that armed it.
        if (wave > 0 && wave == _stormArmedHitWave && attack.Data == _stormArmedAttackData)
            return;
        attack.AddOneTimeModifier(new(_conditionalBuffSource, BonusType.OnetimeCritical, 0));
        _pendingGuaranteedCritical = false;
    }

    void BeginGust(WornEffect effect)
    {
        if (effect.Value <= 0 || !player.IsActive)
            return;
        // The latest gust counts, even if it is weaker. Left running, the old routine would clear
        // the new bonus at its own end: begun at 10 and again at 13, for 5 seconds each, the bonus
        // has to last until 18 and not 15.
        _gust?.Stop();
        _gust = player.Run(Co_Gust(effect.Value, effect.GustSeconds));
        Flash(effect);
    }

    IEnumerator Co_Gust(float bonus, float seconds)
    {
        _gustCriticalDamageBonus = bonus;
        RefreshTimedBuff();
        try
        {
            yield return Wait.Seconds(seconds);
        }
        finally
        {
            // Cleared before the refresh, which reads this field and then only removes the
            // modifier.
            _gustCriticalDamageBonus = 0;
            RefreshTimedBuff();
        }
    }

    void RefreshTimedBuff()
    {
        if (!player.IsAlive)
            return;
        AttributeSystem stats = player.AttributeSystem;
        stats.BeginBatchUpdate();
        // Removed first, so that a refresh in the middle of a gust doesn't add the bonus twice.
        stats.RemoveAllModifiersFromSource(_timedBuffSource, emitDirty: false);
        if (_gustCriticalDamageBonus > 0)
            stats.AddModifier(
                StatType.CriticalDamage,
                new(_gustCriticalDamageBonus, ModifierType.Const, _timedBuffSource, StatModifierLayer.Run)
            );
        stats.EndBatchUpdate();
    }

    void SyncShield()
    {
        // The shield itself is left to KarmaManager. It isn't asked for a hero who is dead or has
        // no life left.
        if (player is { IsAlive: true, HealthSystem.CurrentHp: > 0 })
            KarmaManager.Instance.ReapplySessionShield(player, refillLayersToTarget: true);
    }

    static void Flash(WornEffect effect) =>
        EventManager.Instance.OnBlessingEffectActivated?.Invoke(effect.Piece.Data.itemIcon);

    /// <param name="chance">Above 1 a percentage.</param>
    static bool Happens(float chance) => Game.Of<IChance>().NextDouble() < (chance > 1 ? chance * 0.01f : chance);
}
