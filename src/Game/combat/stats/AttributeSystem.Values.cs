/// <summary>
/// Calculates the values from the modifiers: all of them at once, the next time somebody asks after a change.
/// </summary>
public sealed partial class AttributeSystem
{
    const float MinHpFractionOfFixedValue = 0.01f,
        MinHpAbsoluteValue = 1;
    const float PlayerCriticalRateCap = 100,
        PlayerDefenceRateCapRatio = 0.7f,
        PlayerDamageReductionCap = 0.7f;
    const float PlayerMinimumIncomingDamageMultiplier = 0.3f,
        ChargeTimeMinPercentMultiplier = 0.2f;

    public float GetCalculateStat(StatType stat)
    {
        RefreshIfDirty();
        return _final[(int)stat];
    }

    public void ForceRecalculate() => RecalculateStats();

    /// <summary>The value as the player sees it, without hidden modifiers.</summary>
    public float GetStatDisplayValue(StatType stat)
    {
        RefreshIfDirty();
        float value = FinalizeStatValue(stat, ComputeStatValue(stat, alsoHidden: false));
        float ratio = stat switch
        {
            StatType.AttackSpeed when _isPlayer => Tuning.FixedAttackSpeedRatio,
            StatType.MoveSpeed when _isPlayer => Tuning.FixedMoveSpeedRatio,
            _ => 0,
        };
        return ratio > 0 ? Math.Min(value, GetBaseStat(stat) * ratio) : value;
    }

    /// <summary>
    /// How much a constant bonus adds to the value that the player sees: percentages count for it, too.
    /// </summary>
    public float GainOf(StatType stat, float bonus) =>
        FinalizeStatValue(stat, ComputeStatValue(stat, alsoHidden: false, excludedConstant: -bonus))
        - FinalizeStatValue(stat, ComputeStatValue(stat, alsoHidden: false));

    /// <summary>
    /// How many more points a stat would have with so many more percent from the player's account. These add up, so 15%
    /// of them are less than 15% of a stat that has some already. What the run has raised or limited doesn't count, so
    /// the answer stays the same for as long as it lasts.
    /// </summary>
    /// <param name="percent">0.15 for 15%. Below 0, for less, the answer is below 0, too.</param>
    public float GainFromMeta(StatType stat, float percent)
    {
        (float constant, float now) = _meta.Sum(stat, alsoHidden: true);
        float flat = GetBaseStat(stat) + constant;
        return WholePoints(flat * (1 + now + percent)) - WholePoints(flat * (1 + now));
    }

    /// <summary>The fraction of a hit's damage that gets through.</summary>
    public float GetIncomingDamageMultiplier()
    {
        float multiplier = Left(GetCalculateStat(StatType.DamageReductionRate));
        foreach (float reduction in _incomingDamageReductions.Values)
            multiplier *= Left(reduction);
        return _isPlayer && _reductionCapBypasses.Count == 0
            ? Math.Max(multiplier, PlayerMinimumIncomingDamageMultiplier)
            : multiplier;

        static float Left(float reduction) => 1 - Math.Clamp(reduction, 0, 1);
    }

    public float GetDebuffDotDamageMultiplier() => Tuning.DebuffDotDamageMultiplier is > 0 and var factor ? factor : 1;

    public int ScaleDebuffDotDamage(int damage) =>
        damage < 1 ? 0 : (int)MathF.Round(damage * GetDebuffDotDamageMultiplier());

    /// <summary>How much that source adds to maximum health during this run.</summary>
    public void GetRunHpBonusesFromSource(object source, out float constant, out float percent)
    {
        constant = percent = 0;
        foreach (StatModifier modifier in _run[StatType.Hp].FindAll(modifier => modifier.IsFrom(source)))
            if (modifier.Type == ModifierType.Const)
                constant += modifier.Value;
            else
                percent += modifier.Value;
    }

    public float SumRunLayerHpPercentFromSource(Predicate<object?> match)
    {
        float sum = 0;
        foreach (StatModifier modifier in _run[StatType.Hp])
            if (modifier.Type == ModifierType.Percent && match(modifier.Source))
                sum += modifier.Value;
        return sum;
    }

    /// <summary>The maximum as it would be without these bonuses of the run.</summary>
    public float GetMaxHpWithoutRunBonuses(float constant, float percent) =>
        FinalizeStatValue(StatType.Hp, ComputeStatValue(StatType.Hp, alsoHidden: true, constant, percent));

    /// <summary>The maximum of a raid boss, which is too large for a float.</summary>
    public long GetExtendedBossMaxHp()
    {
        if (_owner is not { UseExtendedBossHealth: true })
            throw new InvalidOperationException("Extended HP is only enabled for Border Blockade season 2+");
        double constant = _owner.BaseMaxHp64,
            run = FactorOf(_run),
            meta = FactorOf(_meta),
            etc = 1;
        foreach (StatModifier modifier in _etc[StatType.Hp])
            if (modifier.Type == ModifierType.Percent)
                etc *= 1.0 + modifier.Value;
        double least = Math.Max(MinHpAbsoluteValue, constant * MinHpFractionOfFixedValue);
        return BorderBlockadeBossHealth.RoundMaximum(Math.Max(etc * run * meta * constant, least));

        // Constant bonuses go to the base value, and percentages to the layer's factor.
        double FactorOf(StatLayer layer)
        {
            double factor = 1;
            foreach (StatModifier modifier in layer[StatType.Hp])
                if (modifier.Type == ModifierType.Const)
                    constant += modifier.Value;
                else
                    factor += modifier.Value;
            return factor;
        }
    }

    void RefreshIfDirty()
    {
        if (_isDirty)
            RecalculateStats();
    }

    void RecalculateStats()
    {
        if (_owner is null)
            return;
        foreach (StatType stat in _allStats)
            _final[(int)stat] = Counted(stat);
        LimitActionSpeeds();
        _isDirty = false;
        PublishMaxHpChange();
        EventManager.Instance.OnStatsRecalculated?.Invoke();
    }

    float Counted(StatType stat) => FinalizeStatValue(stat, ComputeStatValue(stat, alsoHidden: true));

    float ComputeStatValue(StatType stat, bool alsoHidden, float excludedConstant = 0, float excludedRunHpPercent = 0)
    {
        (float Const, float Percent) run = _run.Sum(stat, alsoHidden),
            meta = _meta.Sum(stat, alsoHidden);
        float flat = GetBaseStat(stat) + run.Const + meta.Const - excludedConstant;
        if (stat == StatType.ChargeTime)
            return flat
                * Math.Max(
                    ChargeTimeMinPercentMultiplier,
                    _run.Product(stat) * _meta.Product(stat) * _etc.Product(stat)
                );
        float value =
            _etc.Product(stat, alsoHidden) * (1 + run.Percent - excludedRunHpPercent) * ((1 + meta.Percent) * flat);
        return stat == StatType.Hp
            ? Math.Max(value, Math.Max(MinHpAbsoluteValue, MinHpFractionOfFixedValue * flat))
            : value;
    }

    float FinalizeStatValue(StatType stat, float value)
    {
        if (stat == StatType.Hp && _owner is { UseExtendedBossHealth: true })
            value = GetExtendedBossMaxHp();
        else if (stat == StatType.Hp && _isPlayer && Tuning.FixedMaxHpValue is > 0 and var most)
            value = Math.Min(value, most);
        return stat switch
        {
            StatType.Hp or StatType.Energy or StatType.Attack or StatType.Cooldown or StatType.Range => WholePoints(
                value
            ),
            StatType.CriticalRate => Math.Clamp(value, 0, _isPlayer ? PlayerCriticalRateCap : float.MaxValue),
            StatType.DefenceRate when _isPlayer => Math.Clamp(value, 0, PlayerDefenceRateCapRatio),
            StatType.DamageReductionRate when _isPlayer => Math.Clamp(
                value,
                0,
                _reductionCapBypasses.Count > 0 ? 1 : PlayerDamageReductionCap
            ),
            _ => value,
        };
    }

    /// <summary>
    /// The small surplus makes up for imprecise floats: a 2.5 that came out as 2.4999998 would lose a point.
    /// </summary>
    static float WholePoints(float value) => MathF.Round(value + 0.00001f);

    /// <summary>Applies the limits of a hero's speeds. Speed above a limit can become attack instead.</summary>
    void LimitActionSpeeds()
    {
        if (!_isPlayer)
            return;
        int limits = 0;
        float bonus =
            Limit(StatType.MoveSpeed, Tuning.FixedMoveSpeedRatio, Tuning.MoveSpeedOvercapToAttackConversionRate)
            + Limit(
                StatType.AttackSpeed,
                Tuning.FixedAttackSpeedRatio,
                Tuning.AttackSpeedOvercapToAttackConversionRate
            );
        int removed = _etc[StatType.Attack]
            .RemoveAll(modifier => modifier.Source == ActionSpeedOvercapConversionSource);
        if (bonus > 0)
            _etc[StatType.Attack]
                .Add(
                    new(bonus / limits, ModifierType.Percent, ActionSpeedOvercapConversionSource, StatModifierLayer.Etc)
                );
        if (bonus > 0 || removed > 0)
            _final[(int)StatType.Attack] = Counted(StatType.Attack);

        float Limit(StatType speed, float ratio, float conversionRate)
        {
            if (ratio <= 0)
                return 0;
            limits++;
            float own = GetBaseStat(speed),
                cap = own * ratio;
            _final[(int)speed] = Math.Min(_final[(int)speed], cap);
            float over = ComputeStatValue(speed, alsoHidden: false) - cap;
            return over > 0 && conversionRate > 0 ? over / own * conversionRate : 0;
        }
    }

    void PublishMaxHpChange()
    {
        if (_batchDepth > 0)
            return;
        float maxHp = _final[(int)StatType.Hp];
        if (_owner is { UseExtendedBossHealth: true })
        {
            long extended = GetExtendedBossMaxHp();
            if (extended == _previousExtendedMaxHp)
                return;
            _previousExtendedMaxHp = extended;
        }
        else if (_previousMaxHp is { } before && Math.Abs(maxHp - before) <= 0.01f)
            return;
        _previousMaxHp = maxHp;
        OnMaxHpCalculated?.Invoke(maxHp);
    }
}
