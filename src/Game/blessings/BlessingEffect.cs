using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// The ground on which effects stand. What they listen to, run, add to attacks and change in stats goes with them, and once
/// they have ended they start nothing more.
/// </summary>
public abstract class BlessingEffect : IActiveBuffEffect
{
    readonly List<Action> _endings = [];
    readonly List<Routine> _routines = [];
    bool _hasEnded;

    protected BlessingEffect(Player player, BlessInstance instance)
    {
        (Hero, Instance) = (player, instance);
        Begin();
        RecalculateStats();
        Listen(() => instance.OnGradeUpgraded += RecalculateStats, () => instance.OnGradeUpgraded -= RecalculateStats);
    }

    protected Player Hero { get; }
    protected BlessInstance Instance { get; }

    protected Vector3 Place => new(Hero.Object.Position, 0);

    /// <summary>The middle of the hero's cell, also while it is on its way into it.</summary>
    protected Vector2 CellPlace => Hero.ThisGrid is { } cell ? new(cell.x, cell.y) : Hero.Object.Position;

    /// <summary>Of length 1.</summary>
    protected Vector3 Facing => DirUtil.DirectionToVector3(Hero.Direction);

    public void CleanUp()
    {
        if (_hasEnded) return;
        _hasEnded = true;
        foreach (Action end in _endings) end();
        foreach (Routine routine in _routines.ToArray()) routine.Stop();
        if (Hero.AttributeSystem is not { } stats) return;
        stats.RemoveAllModifiersFromSource(this);
        stats.ForceRecalculate();
    }

    /// <summary>Once, before its values are read.</summary>
    protected abstract void Begin();

    /// <summary>Reads its values anew: its tags or grades have changed.</summary>
    protected abstract void RecalculateStats();

    protected void AtEnd(Action end) => _endings.Add(end);

    protected void Listen(Action begin, Action end)
    {
        begin();
        AtEnd(end);
    }

    protected void OnNormalHit(Action<IDamageable?, DamageInfo> then)
    {
        if (Hero.AttackSystem is not { } attacks) return;
        // A listener before this one may have ended the blessing, and whoever tells goes on to the end of his list.
        void Hear(IDamageable? target, DamageInfo hit) { if (!_hasEnded) then(target, hit); }
        Listen(() => attacks.onNormalAttackHit += Hear, () => attacks.onNormalAttackHit -= Hear);
    }

    /// <summary>A hit has taken shield or life from the hero.</summary>
    protected void OnDamaged(Action<DamageInfo> then)
    {
        if (Hero.HealthSystem is not { } health) return;
        void Hear(DamageInfo hit) { if (!_hasEnded) then(hit); }
        Listen(() => health.OnDamaged += Hear, () => health.OnDamaged -= Hear);
    }

    protected void OnEnemyDied(Action<Enemy> then)
    {
        if (EventManager.Instance is not { } events) return;
        void Hear(Enemy enemy) { if (!_hasEnded) then(enemy); }
        Listen(() => events.OnEnemyDied += Hear, () => events.OnEnemyDied -= Hear);
    }

    /// <param name="alsoResumed">Also the room in which a saved run goes on. What counts something there has kept its count.</param>
    protected void OnRoomEnter(Action then, bool alsoResumed = false)
    {
        if (EventManager.Instance is not { } events) return;
        void Hear(Room room) { if (!_hasEnded && (alsoResumed || !events.IsRoomResumed)) then(); }
        Listen(() => events.OnRoomEnter += Hear, () => events.OnRoomEnter -= Hear);
    }

    /// <summary>Once for every so many stages of the skill's charge.</summary>
    /// <param name="stages">Asked each time, as it may grow; 0 for never.</param>
    protected void OnChargeSteps(Func<float> stages, Action then)
    {
        if (Hero.thisController is not { } controller) return;
        void Hear(float before, float now, int most)
        {
            for (int steps = Hero.UsesActiveSkillChargeBar ? ChargeSteps(before, now, stages()) : 0; steps > 0 && !_hasEnded; steps--) then();
        }
        Listen(() => controller.OnChargeProgressIncreased += Hear, () => controller.OnChargeProgressIncreased -= Hear);
    }

    /// <summary>How many whole steps lie between two charges.</summary>
    public static int ChargeSteps(float before, float now, float step) =>
        step > 0 && before < now ? Math.Max(0, (int)MathF.Floor(now / step) - (int)MathF.Floor(before / step)) : 0;

    /// <summary>The value of the tag's grade; null where the record has none.</summary>
    protected float? ValueOf(BlessTag tag) => ConditionOf(tag)?.ValueAt(Instance.GetGradeForTag(tag));

    /// <summary>As <see cref="ValueOf"/>, but where the record has none, the old value stays.</summary>
    protected void Keep(BlessTag tag, ref float value) => value = ValueOf(tag) ?? value;

    /// <summary>As <see cref="ValueOf"/>, but grades beyond the record's count as its last one; 0 for a tag that it lacks.</summary>
    protected float NearestValueOf(BlessTag tag) => ConditionOf(tag)?.GetValueForActiveBlessingGrade(Instance.GetGradeForTag(tag)) ?? 0;

    /// <summary>What the power of the blessing adds to the damage of that attack, for one use of it.</summary>
    protected AttackModifier PowerFor(AttackData attack) => new(this, BonusType.PercentDamage, PowerPercentFor(attack));

    protected float PowerPercentFor(AttackData attack) => ConditionData.ToPercentDamageModifierForAdditiveDamageRate(attack.damageRate,
        ConditionOf(BlessTag.Power)?.GetAdditiveDamageRateForBlessingGrade(Instance.GetGradeForTag(BlessTag.Power)) ?? 0);

    /// <summary>The attack grows with the power of the blessing. It stays registered at the end, since another copy may still use it.</summary>
    protected void AddDamage(AttackData attack)
    {
        if (Hero.AttackSystem is not { } attacks) return;
        attacks.RegisterAttack(AttackType.Event, attack);
        Refresh();
        Listen(() => Instance.OnGradeUpgraded += Refresh, () => Instance.OnGradeUpgraded -= Refresh);
        AtEnd(() => attacks.UnregisterModifiersBySource(attack, this));

        void Refresh()
        {
            attacks.UnregisterModifiersBySource(attack, this);
            attacks.RegisterAttackModifier(attack, PowerFor(attack));
        }
    }

    /// <summary>In place of what it gave to that stat before; 0 for nothing.</summary>
    protected void SetStat(StatType stat, ModifierType type, float value)
    {
        if (_hasEnded || Hero.AttributeSystem is not { } stats) return;
        stats.RemoveModifiersFromSourceForStat(this, stat);
        if (value != 0) stats.AddModifier(stat, new(value, type, this, StatModifierLayer.Run));
        stats.ForceRecalculate();
    }

    /// <summary>Changes a stat for so many seconds of the blessings' time. Whoever begins it anew stops the old one first.</summary>
    protected IEnumerator Co_SetStat(StatType stat, ModifierType type, float value, float seconds)
    {
        SetStat(stat, type, value);
        try { yield return Wait.Seconds(BlessingTimeHelper.GetScaledDuration(seconds)); }
        finally { SetStat(stat, type, 0); }
    }

    protected static bool Rolls(float chance) => Game.Of<IChance>().NextDouble() < chance;

    /// <summary>As <see cref="Rolls"/>, but the chance itself is enough.</summary>
    protected static bool RollsUpTo(float chance) => Game.Of<IChance>().Part() <= chance;

    /// <summary>It ends with the blessing, and runs its `finally` blocks then. Null when the hero can do nothing just now.</summary>
    protected Routine? Run(IEnumerator steps)
    {
        if (_hasEnded || Hero is not { IsAlive: true, IsActive: true }) return null;
        _routines.RemoveAll(static routine => routine.HasEnded);
        Routine begun = Hero.Run(steps);
        if (!begun.HasEnded) _routines.Add(begun);
        return begun;
    }

    /// <summary>For what a hit sets off, so that the hit is over first.</summary>
    protected void NextStep(Action then)
    {
        Run(Co_Then());

        IEnumerator Co_Then()
        {
            yield return null;
            then();
        }
    }

    /// <summary>The hero's attack on that place.</summary>
    protected void Strike(AttackData attack, Vector3 place, SfxId sound)
    {
        Hero.AttackSystem?.GenerateAttack(attack, Hero, targetingResult: new([place]));
        Sfx.PlayAt(sound, Hero.Object.Position);
        FlashIcon();
    }

    /// <summary>Seen until the blessing goes.</summary>
    protected SceneObject? Show(BlessEffectType effect, Vector2 place)
    {
        SceneObject? seen = ObjectPoolManager.Instance?.Get<Effect>((int)effect, place, category: EffectCategory.Bless);
        Ref<SceneObject> meant = seen;
        AtEnd(() => Pool.Return(meant.Now));
        return seen;
    }

    /// <summary>Seen on the hero until its own template ends it, or whoever asked.</summary>
    protected SceneObject? ShowOnHero(BlessEffectType effect) => ObjectPoolManager.Instance?.Get<Effect>((int)effect, Hero.Object, EffectCategory.Bless);

    protected void FlashIcon() => EventManager.Instance?.BroadcastBlessingEffect(Instance.BaseData.itemIcon);

    ConditionData? ConditionOf(BlessTag tag)
    {
        foreach (ConditionData condition in Instance.BaseData.buffEffect.possibleConditions)
            if (condition.possibleTag == tag) return condition;
        return null;
    }
}
