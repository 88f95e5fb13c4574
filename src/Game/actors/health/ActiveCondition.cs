using Engine;

/// <summary>One condition of one character: how long it lasts, and what it does meanwhile.</summary>
public sealed class ActiveCondition
{
    const float DefaultPoisonPart = 0.01f;

    readonly Ref<Character> _caster;
    readonly float _tickSeconds;
    double _lastTick,
        _lastTickAttack,
        _remaining;

    /// <summary>The change that the condition makes to a stat of its carrier.</summary>
    StatModifier? _modifier;

    public ActiveCondition(
        ConditionData data,
        Character? ownerCharacter,
        object? owner,
        int grade,
        bool remainsUntilRemoved
    )
    {
        Data = data;
        _caster = ownerCharacter;
        Owner = owner;
        Grade = grade;
        _tickSeconds = TickSeconds();
        double now = Game.Current.Clock.Time;
        _lastTickAttack = now;
        // Damage over time hurts at once, poison only after a while.
        _lastTick = data.statusTypeToApply == StatusType.Poison ? now : double.NegativeInfinity;
        _remaining = remainsUntilRemoved || IsEndless(data) ? double.PositiveInfinity : SecondsOf(data, ownerCharacter);
    }

    public ConditionData Data { get; }

    /// <summary>Who brought the condition, such as a blessing, a card or an enemy, and can take it back.</summary>
    public object? Owner { get; }

    /// <summary>
    /// The caster, on whose strength the condition depends; null as soon as that caster's life is over.
    /// </summary>
    public Character? OwnerCharacter => _caster.Now;

    /// <summary>In seconds; infinite for a condition that lasts until it is taken back.</summary>
    public float RemainingDuration => (float)_remaining;
    public int Grade { get; private set; }

    public bool IsFinished() => _remaining <= 0;

    public void RefreshStatGrade(int grade) => Grade = grade;

    public void ChangeStats(AttributeSystem stats)
    {
        if (Data.behaviorType != EffectBehaviorType.ModifyStat || Data.ValueAt(Grade) is not { } value)
            return;
        object? source = Data.statusTypeToApply == StatusType.Frostbite ? this : Owner;
        _modifier = new StatModifier(value, Data.modifierType, source, StatModifierLayer.Run);
        if (Data.affectsBothActionSpeeds && Data.statToModify is StatType.AttackSpeed or StatType.MoveSpeed)
            stats.AddActionSpeedModifier(_modifier);
        else
            stats.AddModifier(Data.statToModify, _modifier);
    }

    /// <summary>Takes back this condition's own change. Other bonuses of its owner stay.</summary>
    public void RestoreStats(AttributeSystem stats)
    {
        if (_modifier is { } own)
            stats.RemoveModifier(own);
        _modifier = null;
    }

    public void Tick(float deltaTime, Character characterOwner)
    {
        _remaining -= deltaTime;
        double now = Game.Current.Clock.Time;
        if (Data.behaviorType == EffectBehaviorType.DamageOverTime && TryTick(ref _lastTick, _tickSeconds, now))
            Burn(characterOwner);
        bool isPoison = Data.statusTypeToApply == StatusType.Poison && Data.tickFrequency > 0;
        if (isPoison && TryTick(ref _lastTick, Data.tickFrequency, now))
            Poison(characterOwner);
        if (
            Data.tickAttackData is { } attack
            && OwnerCharacter is { } caster
            && TryTick(ref _lastTickAttack, _tickSeconds, now)
        )
            caster.AttackSystem.GenerateAttack(attack, caster, targetingResult: new([characterOwner]));
    }

    /// <summary>The damage of one tick of poison, without the bonuses of its caster.</summary>
    public static int PoisonDamage(HealthSystem health, float part) =>
        health.UsesExtendedBossHealth
            ? health.GetExtendedBossHitAmount(part, ceil: false)
            : (int)MathF.Round(part * health.MaxHp);

    void Burn(Character carrier)
    {
        if (OwnerCharacter is not { AttributeSystem: var stats } caster || Data.ValueAt(Grade) is not { } rate)
            return;
        int damage = (int)
            MathF.Round(stats.GetCalculateStat(StatType.Attack) * rate * stats.GetDebuffDotDamageMultiplier());
        ConditionDotDamageInfo.Apply(carrier, caster, damage, Data, Grade);
    }

    void Poison(Character carrier)
    {
        int damage = PoisonDamage(carrier.HealthSystem, Data.ValueAt(Grade) ?? DefaultPoisonPart);
        ConditionDotDamageInfo.Apply(
            carrier,
            OwnerCharacter,
            OwnerCharacter?.AttributeSystem.ScaleDebuffDotDamage(damage) ?? damage,
            Data,
            Grade
        );
    }

    /// <summary>Notes the tick. False while it isn't due.</summary>
    static bool TryTick(ref double last, float seconds, double now)
    {
        // Times that were added up in different ways can differ by a little less than this.
        if (now <= last + seconds + 1e-6)
            return false;
        last = now;
        return true;
    }

    /// <summary>Whether the condition lasts until it is taken back, since its record gives it no time.</summary>
    internal static bool IsEndless(ConditionData data) =>
        data.duration <= 0
        && (data.behaviorType == EffectBehaviorType.ModifyStat || data.statusTypeToApply == StatusType.Burrow);

    static float SecondsOf(ConditionData data, Character? caster) =>
        data.statusTypeToApply != StatusType.None && caster is not null
            ? caster.AttributeSystem.Tuning.DebuffDurationMultiplier * data.duration
            : data.duration;

    float TickSeconds()
    {
        if (Data.possibleTag == BlessTag.Time && Data.ValueAt(Grade) is { } own)
            return own;
        if (
            Owner is BlessInstance blessing
            && blessing.BaseData.buffEffect.possibleConditions.Find(condition => condition.possibleTag == BlessTag.Time)
                is { } time
        )
            return time.ValueAt(blessing.GetGradeForTag(BlessTag.Time)) ?? time.tickFrequency;
        return Data.tickFrequency;
    }
}
