using Engine;

/// <summary>
/// What a character suffers from or is helped by for a while. Adding and removing conditions, what a status does to its
/// carrier, bursts of damage and what is seen of it all have files of their own.
/// </summary>
public partial class ConditionHandler : Component
{
    // In the order in which they came. One status can be there several times, from different owners.
    readonly List<ActiveCondition> _active = [];
    int _life;

    /// <summary>Who, what, at which grade, and by what.</summary>
    public event Action<Character, ConditionData, int, object?>? OnStatusEffectApplied;

    ConditionLooks Looks => field ??= new(this);
    Character Owner => field ??= Object.Need<Character>();
    AttributeSystem Stats => Owner.AttributeSystem;

    public bool HasStatus(StatusType status)
    {
        if (status == StatusType.None)
            return false;
        foreach (ActiveCondition condition in _active)
            if (condition.Data.statusTypeToApply == status)
                return true;
        return false;
    }

    /// <summary>Neither steps nor strikes, and an enemy doesn't think.</summary>
    public bool IsHelpless =>
        HasStatus(StatusType.Stun) || HasStatus(StatusType.Freeze) || HasStatus(StatusType.Groggy);

    public bool HasActiveCondition(StatusType status) => HasStatus(status);

    public bool HasAnyStatus()
    {
        foreach (ActiveCondition condition in _active)
            if (condition.Data.statusTypeToApply != StatusType.None)
                return true;
        return false;
    }

    public IEnumerable<ActiveCondition> GetStatModifyingEffects() =>
        _active.Where(condition => condition.Data.behaviorType == EffectBehaviorType.ModifyStat);

    /// <summary>The condition of that caster whose ticks deal that attack.</summary>
    public bool TryFindTickAttackCondition(
        Character? caster,
        AttackData? tickAttack,
        out ConditionData? data,
        out int grade
    )
    {
        (data, grade) = (null, 0);
        if (caster is null || tickAttack is null)
            return false;
        foreach (ActiveCondition condition in _active)
        {
            if (condition.Data.tickAttackData != tickAttack || condition.OwnerCharacter != caster)
                continue;
            (data, grade) = (condition.Data, condition.Grade);
            return true;
        }
        return false;
    }

    /// <summary>Conditions last while a room is switched off, but not into another life.</summary>
    protected override void Enabled()
    {
        if (_life == Life)
        {
            foreach (ActiveCondition condition in _active)
                if (condition.Data.isLoopVfx)
                    Looks.Show(condition.Data);
            ShowHelplessness();
            return;
        }
        _life = Life;
        ReleaseAllConditions();
        Array.Clear(_blockedUntil);
    }

    protected override void Disabled() => Looks.HideAll();

    protected override void Update()
    {
        if (_active.Count == 0)
            return;
        float seconds = Clock.Delta;
        // From the last to the first, since a tick can end conditions, or the life of the carrier and all of them.
        for (int i = _active.Count - 1; i >= 0 && i < _active.Count; i--)
        {
            ActiveCondition condition = _active[i];
            condition.Tick(seconds, Owner);
            if (condition.IsFinished() && _active.Contains(condition))
                Expire(condition);
        }
        ReactToStatuses();
    }

    protected override void Destroyed()
    {
        Owner.MoveSystem.OnMoveEnd -= BleedOnMove;
    }

    void TellApplied(ConditionData data, int grade, Character? caster, object? sourceInstance)
    {
        if (data.statusTypeToApply == StatusType.None)
            return;
        OnStatusEffectApplied?.Invoke(Owner, data, grade, sourceInstance);
        EventManager.Instance.BroadcastStatusEffectApplied(Owner, caster, data, grade, sourceInstance);
        if (Owner is Player)
            FirstSuffering.Tell(data);
    }

    void TellRemoved(ConditionData data, int grade, Character? caster, object? sourceInstance)
    {
        if (data.statusTypeToApply != StatusType.None)
            EventManager.Instance.BroadcastStatusEffectRemoved(Owner, caster, data, grade, sourceInstance);
    }
}
