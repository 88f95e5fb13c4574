/*
 * Decides whether a condition takes hold on its carrier and books the stat change it brings. The
 * public entry points all end in Add, which refuses the condition, lets it burst, or stores it in
 * _active. Only a stored one gets a modifier and can change the set of statuses that
 * ReactToStatuses compares. Each modifier is kept on its condition, so that exactly this one can
 * be taken back later. The cooldown in _blockedUntil is shared with the burst path.
 */
using Engine;

/// <summary>How a condition comes, and what it adds to a stat.</summary>
public partial class ConditionHandler
{
    const float SameStatusReapplyCooldown = 0.1f;

    // Game times. Several hits of one moment apply a status once.
    readonly double[] _blockedUntil = new double[Enum.GetValues<StatusType>().Length];

    public void AddEffect(ConditionData? data, Character? ownerCharacter, object? ownerInstance, int grade) =>
        Add(data, ownerCharacter, ownerInstance, grade, untilRemoved: false);

    public void AddEffect(StatusType status, int grade, Character? ownerCharacter, object? ownerInstance) =>
        Add(Find(status, grade), ownerCharacter, ownerInstance, grade, untilRemoved: false);

    public void AddEffectUntilRemoved(StatusType status, int grade, Character? ownerCharacter, object? ownerInstance) =>
        Add(Find(status, grade), ownerCharacter, ownerInstance, grade, untilRemoved: true);

    /// <summary>
    /// None gives null silently, a missing entry gives null with a warning, and Add ignores null.
    /// </summary>
    static ConditionData? Find(StatusType status, int grade)
    {
        if (status == StatusType.None)
            return null;
        ConditionData? found = DataManager.Instance.ConditionDB.Get(status, grade);
        if (found is null)
            Log.Warning($"[ConditionHandler] ConditionDB에 ({status}, grade {grade}) 매핑이 없습니다.");
        return found;
    }

    void Add(ConditionData? data, Character? caster, object? source, int grade, bool untilRemoved)
    {
        if (data is null || !CanReceive(data.statusTypeToApply))
            return;
        // A burst is never stored, so a running condition from the same owner stays as it is.
        if (TryBurst(data, caster, source, grade))
            return;
        // The old condition goes without a reaction or a hidden look. As the new one is in _active
        // before ReactToStatuses runs, renewing a status causes neither Leave nor Enter.
        RemoveReplaced(data, source);
        var condition = new ActiveCondition(data, caster, source, grade, untilRemoved);
        _active.Add(condition);
        Looks.Show(data);
        AddModifier(condition);
        ReactToStatuses();
        // Blocked before anyone is told, so a listener that adds the same status at once is
        // refused.
        BlockAgain(data.statusTypeToApply);
        TellApplied(data, grade, caster, source);
    }

    bool CanReceive(StatusType status) =>
        status == StatusType.None
        || Owner.CanReceiveStatusEffect(status)
            && !Owner.data.statusEffectImmune
            && !(Owner is EnemyBoss && status is StatusType.Stun or StatusType.Freeze or StatusType.Charm)
            && Clock.IsOver(_blockedUntil[(int)status]);

    void BlockAgain(StatusType status)
    {
        if (status != StatusType.None)
            _blockedUntil[(int)status] = Clock.Time + SameStatusReapplyCooldown;
    }

    /// <summary>A second time from the same owner begins anew instead of adding up.</summary>
    void RemoveReplaced(ConditionData data, object? source)
    {
        bool isStatus = data.statusTypeToApply != StatusType.None;
        // Without a status, only stat changes with a known owner are replaced; others add up.
        if (!isStatus && (source is null || data.behaviorType != EffectBehaviorType.ModifyStat))
            return;
        // Backwards, because RemoveAt shifts the later entries.
        for (int i = _active.Count - 1; i >= 0; i--)
        {
            ActiveCondition old = _active[i];
            if (
                !IsSame(old.Owner, source)
                || (isStatus ? old.Data.statusTypeToApply != data.statusTypeToApply : old.Data != data)
            )
                continue;
            _active.RemoveAt(i);
            RemoveModifier(old);
        }
    }

    void AddModifier(ActiveCondition condition)
    {
        ConditionData data = condition.Data;
        if (data.behaviorType != EffectBehaviorType.ModifyStat || data.ValueAt(condition.Grade) is not { } value)
            return;
        // Whatever isn't Const counts as Percent.
        var type = data.modifierType == ModifierType.Const ? ModifierType.Const : ModifierType.Percent;
        // Frostbite is booked under the condition itself, not its owner, so it is taken back
        // through the stored modifier.
        object? source = data.statusTypeToApply == StatusType.Frostbite ? condition : condition.Owner;
        condition.Modifier = new StatModifier(value, type, source, StatModifierLayer.Run);
        if (data.affectsBothActionSpeeds && data.statToModify is StatType.AttackSpeed or StatType.MoveSpeed)
            Stats.AddActionSpeedModifier(condition.Modifier);
        else
            Stats.AddModifier(data.statToModify, condition.Modifier);
    }

    /// <summary>Only its own: the owner may have given the carrier other bonuses, which stay.</summary>
    void RemoveModifier(ActiveCondition condition)
    {
        if (condition.Modifier is { } own)
            Stats.RemoveModifier(own);
        // Cleared, so a second call does nothing.
        condition.Modifier = null;
    }

    /// <summary>
    /// Strings match by text, other owners only by reference. Two null owners count as the same.
    /// </summary>
    static bool IsSame(object? owner, object? other) =>
        ReferenceEquals(owner, other) || owner is string text && other is string same && text == same;
}
