using System.Collections;
using Engine;

/// <summary>
/// The conditions of a character: what harms or helps it for a while. <see cref="ActiveCondition"/> is a single one,
/// and <see cref="StatusReactions"/> does what depends on all of them together.
/// </summary>
public sealed class ConditionHandler : Component
{
    /// <summary>The source under which poison lowers the attack.</summary>
    public static readonly object PoisonAttackDebuffSource = new();

    /// <summary>The owner of shocks that sprang over from somebody else.</summary>
    public static readonly object ShockOneShotSpreadSource = new();

    const float SameStatusReapplyCooldown = 0.1f,
        DotInOneShotDamageDelay = 0.15f;

    // In the order in which they came. One status can be there several times, from different owners.
    readonly List<ActiveCondition> _active = [];
    readonly List<ActiveCondition> _ticking = [];

    // Game times. Several hits of one moment apply a status once.
    readonly double[] _blockedUntil = new double[Enum.GetValues<StatusType>().Length];
    int _life;

    /// <summary>Told with the carrier, the condition, its grade and its owner.</summary>
    public event Action<Character, ConditionData, int, object?>? OnStatusEffectApplied;

    /// <summary>The character can neither step nor strike, and an enemy doesn't think.</summary>
    public bool IsHelpless =>
        HasStatus(StatusType.Stun) || HasStatus(StatusType.Freeze) || HasStatus(StatusType.Groggy);

    ConditionLooks Looks => field ??= new(this);
    StatusReactions Reactions => field ??= new(Owner, _active);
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

    public void AddEffect(ConditionData? data, Character? ownerCharacter, object? ownerInstance, int grade) =>
        Add(data, ownerCharacter, ownerInstance, grade, untilRemoved: false);

    public void AddEffect(StatusType status, int grade, Character? ownerCharacter, object? ownerInstance) =>
        Add(Find(status, grade), ownerCharacter, ownerInstance, grade, untilRemoved: false);

    public void AddEffectUntilRemoved(StatusType status, int grade, Character? ownerCharacter, object? ownerInstance) =>
        Add(Find(status, grade), ownerCharacter, ownerInstance, grade, untilRemoved: true);

    /// <summary>
    /// Ends the conditions of that owner, and takes away everything else that it has added to the stats.
    /// </summary>
    public void RemoveEffectsByOwner(object? owner)
    {
        if (owner is null)
            return;
        Remove(condition => StatModifier.AreSame(condition.Owner, owner));
        Stats.RemoveAllModifiersFromSource(owner);
        Reactions.React();
    }

    /// <summary>Ends all conditions, at the end of a life and at the start of the next one.</summary>
    public void ReleaseAllConditions()
    {
        if (_active.Count == 0)
            return;
        Remove(_ => true);
        Reactions.React();
        Stats.SetDirty();
    }

    /// <summary>Ends all conditions that hurt again and again.</summary>
    public void EndSuffering()
    {
        Remove(static condition =>
            condition.Data.statusTypeToApply
                is StatusType.Burn
                    or StatusType.Shock
                    or StatusType.Bleed
                    or StatusType.Poison
        );
        Reactions.React();
    }

    public void ClearAllBlessOwnedEffects()
    {
        Remove(condition => condition.Owner is BlessInstance);
        Stats.RemoveAllRunModifiersFromBlessInstances();
        Reactions.React();
    }

    /// <summary>The stat changes of a blessing follow its grades.</summary>
    public void RefreshBlessingStatGrades(BlessInstance instance)
    {
        foreach (ActiveCondition condition in _active.ToArray())
        {
            if (condition.Owner != instance || condition.Data.behaviorType != EffectBehaviorType.ModifyStat)
                continue;
            condition.RestoreStats(Stats);
            condition.RefreshStatGrade(instance.GetGradeForTag(condition.Data.possibleTag));
            condition.ChangeStats(Stats);
        }
    }

    internal static ConditionData? Find(StatusType status, int grade)
    {
        if (status == StatusType.None)
            return null;
        ConditionData? found = DataManager.Instance.ConditionDB.Get(status, grade);
        if (found is null)
            Log.Warning($"[ConditionHandler] no condition is known for {status} at grade {grade}");
        return found;
    }

    /// <summary>The frozen stay still and the dazed sway, also after their animator was reset.</summary>
    internal void ShowHelplessness()
    {
        if (HasStatus(StatusType.Freeze))
            Owner.Animator.Speed = 0;
        if (HasStatus(StatusType.Groggy))
            Owner.SetGroggyAnimation(true);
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
        // A tick can end other conditions, or the life of the carrier and all of them.
        _ticking.Clear();
        _ticking.AddRange(_active);
        for (int i = _ticking.Count - 1; i >= 0; i--)
        {
            ActiveCondition condition = _ticking[i];
            if (!_active.Contains(condition))
                continue;
            condition.Tick(seconds, Owner);
            if (condition.IsFinished() && _active.Contains(condition))
                Expire(condition);
        }
        Reactions.React();
    }

    void Add(ConditionData? data, Character? caster, object? source, int grade, bool untilRemoved)
    {
        if (data is null || !CanReceive(data.statusTypeToApply))
            return;
        if (caster is not null && ConditionBurst.RollDamage(data, caster, source, grade, Owner) is > 0 and var damage)
        {
            Burst(data, caster, source, grade, damage);
            return;
        }
        RemoveReplaced(data, source);
        var condition = new ActiveCondition(data, caster, source, grade, untilRemoved);
        _active.Add(condition);
        Looks.Show(data);
        condition.ChangeStats(Stats);
        Reactions.React();
        Received(data, grade, caster, source);
    }

    bool CanReceive(StatusType status)
    {
        if (status == StatusType.None)
            return true;
        bool isBossImmune = Owner is EnemyBoss && status is StatusType.Stun or StatusType.Freeze or StatusType.Charm;
        return !isBossImmune
            && !Owner.data.statusEffectImmune
            && Owner.CanReceiveStatusEffect(status)
            && Clock.IsOver(_blockedUntil[(int)status]);
    }

    void Burst(ConditionData data, Character caster, object? source, int grade, int damage)
    {
        Looks.ShowBriefly(data);
        Received(data, grade, caster, source);
        ConditionBurst.Spread(data, caster, source, grade, Owner);
        Run(Co_Burst(data, caster, source, grade, damage));
    }

    IEnumerator Co_Burst(ConditionData data, Ref<Character> caster, object? source, int grade, int damage)
    {
        yield return Wait.Seconds(DotInOneShotDamageDelay);
        if (caster.Now is { } striker && !Owner.IsDie)
            ConditionDotDamageInfo.Apply(Owner, striker, damage, data, grade);
        TellRemoved(data, grade, caster.Now, source);
    }

    /// <summary>
    /// Removes what the new condition replaces: from the same owner one begins anew instead of adding up.
    /// </summary>
    void RemoveReplaced(ConditionData data, object? source)
    {
        bool isStatus = data.statusTypeToApply != StatusType.None;
        if (!isStatus && (source is null || data.behaviorType != EffectBehaviorType.ModifyStat))
            return;
        for (int i = _active.Count - 1; i >= 0; i--)
        {
            ActiveCondition old = _active[i];
            bool isAlike = isStatus ? old.Data.statusTypeToApply == data.statusTypeToApply : old.Data == data;
            if (!isAlike || !StatModifier.AreSame(old.Owner, source))
                continue;
            _active.RemoveAt(i);
            old.RestoreStats(Stats);
        }
    }

    void Expire(ActiveCondition condition)
    {
        TellRemoved(condition.Data, condition.Grade, condition.OwnerCharacter, condition.Owner);
        // A listener may have removed the condition already.
        Remove(known => known == condition);
    }

    void Remove(Predicate<ActiveCondition> unwanted)
    {
        foreach (ActiveCondition condition in _active.FindAll(unwanted))
        {
            _active.Remove(condition);
            condition.RestoreStats(Stats);
            HideIfLast(condition.Data);
        }
    }

    /// <summary>Hides the look of a status, unless another condition of the same status still shows it.</summary>
    void HideIfLast(ConditionData data)
    {
        foreach (ActiveCondition other in _active)
            if (other.Data.isLoopVfx && other.Data.statusTypeToApply == data.statusTypeToApply)
                return;
        Looks.Hide(data.statusTypeToApply);
    }

    void Received(ConditionData data, int grade, Character? caster, object? sourceInstance)
    {
        if (data.statusTypeToApply == StatusType.None)
            return;
        _blockedUntil[(int)data.statusTypeToApply] = Clock.Time + SameStatusReapplyCooldown;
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
