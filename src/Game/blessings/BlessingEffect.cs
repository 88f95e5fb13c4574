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
    Routine? _boost;
    double _nextTurn;

    protected BlessingEffect(Player player, BlessInstance instance)
    {
        (Hero, Instance) = (player, instance);
        Begin();
        RecalculateStats();
        Listen(() => instance.OnGradeUpgraded += RecalculateStats, () => instance.OnGradeUpgraded -= RecalculateStats);
    }

    protected Player Hero { get; }
    protected BlessInstance Instance { get; }
    protected bool HasEnded { get; private set; }

    protected Vector3 Place => new(Hero.Object.Position, 0);

    /// <summary>The middle of the hero's cell, also while it is on its way into it.</summary>
    protected Vector2 CellPlace => Hero.ThisGrid is { } cell ? new(cell.x, cell.y) : Hero.Object.Position;

    /// <summary>Of length 1.</summary>
    protected Vector3 Facing => DirUtil.DirectionToVector3(Hero.Direction);

    public void CleanUp()
    {
        if (HasEnded) return;
        HasEnded = true;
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

    /// <summary>Any hit of the hero, also on pots and walls.</summary>
    protected void OnHit(Action<IDamageable?, DamageInfo> then)
    {
        if (Hero.AttackSystem is not { } attacks) return;
        Action<IDamageable?, DamageInfo> hear = UntilEnd(then);
        Listen(() => attacks.onAttackHit += hear, () => attacks.onAttackHit -= hear);
    }

    protected void OnNormalHit(Action<IDamageable?, DamageInfo> then)
    {
        if (Hero.AttackSystem is not { } attacks) return;
        Action<IDamageable?, DamageInfo> hear = UntilEnd(then);
        Listen(() => attacks.onNormalAttackHit += hear, () => attacks.onNormalAttackHit -= hear);
    }

    protected void OnAreaHit(Action<IDamageable?, DamageInfo> then)
    {
        if (Hero.AttackSystem is not { } attacks) return;
        Action<IDamageable?, DamageInfo> hear = UntilEnd(then);
        Listen(() => attacks.onAreaAttackHit += hear, () => attacks.onAreaAttackHit -= hear);
    }

    /// <summary>Also critical ticks of what burns or bleeds.</summary>
    protected void OnCriticalHit(Action<IDamageable?, DamageInfo> then)
    {
        if (Hero.AttackSystem is not { } attacks) return;
        Action<IDamageable?, DamageInfo> hear = UntilEnd(then);
        Listen(() => attacks.onCriticalHit += hear, () => attacks.onCriticalHit -= hear);
    }

    /// <summary>The moment to add something to a hit, before its damage is counted.</summary>
    protected void OnBeforeHit(Action<IDamageable?, AttackInstance> then)
    {
        if (Hero.AttackSystem is not { } attacks) return;
        Action<IDamageable?, AttackInstance> hear = UntilEnd(then);
        Listen(() => attacks.onBeforeAttackApplied += hear, () => attacks.onBeforeAttackApplied -= hear);
    }

    /// <summary>Each finished step of the hero. Karma can let it count once more a moment later.</summary>
    protected void OnStep(Action then) => OnArrival(_ => FireOnStep(then));

    /// <summary>Some finished steps of the hero. Karma repeats what comes of them, and doesn't ask again.</summary>
    protected void OnStep(Func<bool> isDue, Action then) => OnArrival(_ =>
    {
        if (isDue()) FireOnStep(then);
    });

    /// <summary>Each finished step, for what needs to know where it led. What comes of it goes through <see cref="FireOnStep"/>.</summary>
    protected void OnArrival(Action<Grid> then)
    {
        if (Hero.MoveSystem is not { } feet) return;
        void Hear(Character hero, Grid reached) { if (!HasEnded) then(reached); }
        Listen(() => feet.OnMoveEnd += Hear, () => feet.OnMoveEnd -= Hear);
    }

    /// <summary>What a step sets off: now, and if karma wants it once more a moment later.</summary>
    protected void FireOnStep(Action fire)
    {
        fire();
        KarmaRuntimeModifiers.TryRetriggerAfterMovementEffect(() => { if (!HasEnded) fire(); });
    }

    /// <summary>A condition that the hero has brought upon an enemy has hurt it, and it lives.</summary>
    protected void OnConditionHurts(Action<Enemy, ConditionData, int> then)
    {
        if (EventManager.Instance is not { } events) return;
        void Hear(Character? target, Character? caster, DamageInfo damage, ConditionData condition, int grade)
        {
            if (!HasEnded && caster == Hero && target is Enemy { IsDie: false } enemy && condition.statusTypeToApply != StatusType.None) then(enemy, condition, grade);
        }
        Listen(() => events.OnStatusEffectDotDamage += Hear, () => events.OnStatusEffectDotDamage -= Hear);
    }

    /// <summary>A hit has taken shield or life from the hero.</summary>
    protected void OnDamaged(Action<DamageInfo> then)
    {
        if (Hero.HealthSystem is not { } health) return;
        Action<DamageInfo> hear = UntilEnd(then);
        Listen(() => health.OnDamaged += hear, () => health.OnDamaged -= hear);
    }

    /// <summary>The hero has more or less life, or room for it.</summary>
    protected void OnLifeChanged(Action then)
    {
        if (Hero is not { HealthSystem: { } health, AttributeSystem: { } stats }) return;
        void HearLife(int now, int before, int most) { if (!HasEnded) then(); }
        void HearMost(float most) { if (!HasEnded) then(); }
        Listen(() => health.OnHealthChanged += HearLife, () => health.OnHealthChanged -= HearLife);
        Listen(() => stats.OnMaxHpCalculated += HearMost, () => stats.OnMaxHpCalculated -= HearMost);
    }

    protected void OnEnemyDied(Action<Enemy> then)
    {
        if (EventManager.Instance is not { } events) return;
        Action<Enemy> hear = UntilEnd(then);
        Listen(() => events.OnEnemyDied += hear, () => events.OnEnemyDied -= hear);
    }

    protected void OnGoldChanged(Action then)
    {
        if (ItemManager.Instance is not { } items) return;
        void Hear(int gold) { if (!HasEnded) then(); }
        Listen(() => items.OnGoldChanged += Hear, () => items.OnGoldChanged -= Hear);
    }

    /// <param name="alsoResumed">Also the room in which a saved run goes on. What counts something there has kept its count.</param>
    protected void OnRoomEnter(Action then, bool alsoResumed = false)
    {
        if (EventManager.Instance is not { } events) return;
        void Hear(Room room) { if (!HasEnded && (alsoResumed || !events.IsRoomResumed)) then(); }
        Listen(() => events.OnRoomEnter += Hear, () => events.OnRoomEnter -= Hear);
    }

    protected void OnRoomExit(Action then)
    {
        if (EventManager.Instance is not { } events) return;
        void Hear(Room room) { if (!HasEnded) then(); }
        Listen(() => events.OnRoomExit += Hear, () => events.OnRoomExit -= Hear);
    }

    /// <summary>Once for every so many stages of the skill's charge.</summary>
    /// <param name="stages">Asked each time, as it may grow; 0 for never.</param>
    protected void OnChargeSteps(Func<float> stages, Action then)
    {
        if (Hero.thisController is not { } controller) return;
        void Hear(float before, float now, int most)
        {
            for (int steps = Hero.UsesActiveSkillChargeBar ? ChargeSteps(before, now, stages()) : 0; steps > 0 && !HasEnded; steps--) then();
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

    /// <summary>As <see cref="ValueOf"/>, but grades beyond the record's count as its last one.</summary>
    /// <param name="usual">For a tag that it lacks.</param>
    protected float NearestValueOf(BlessTag tag, float usual = 0) => ConditionOf(tag)?.GetValueForActiveBlessingGrade(Instance.GetGradeForTag(tag)) ?? usual;

    /// <summary>As <see cref="ValueOf"/>, for chances and parts: 30 means the same as 0.3.</summary>
    protected float? PartOf(BlessTag tag) => ValueOf(tag) is { } value ? value > 1 ? value / 100 : value : null;

    /// <summary>As <see cref="ValueOf"/>, for what is counted: whole, and at least 1.</summary>
    protected int? CountOf(BlessTag tag) => ValueOf(tag) is { } value ? Math.Max(1, (int)MathF.Round(value)) : null;

    /// <summary>As <see cref="ValueOf"/>, for what comes with the charge: written in percent of a stage.</summary>
    protected float StagesOf(BlessTag tag, float usual = 1) => ValueOf(tag) is { } percent ? Math.Max(0.01f, percent / 100) : usual;

    /// <summary>What the power of the blessing adds to the damage of that attack, for one use of it.</summary>
    /// <param name="usual">For blessings that don't grow with power.</param>
    protected AttackModifier PowerFor(AttackData attack, float usual = 0) => new(this, BonusType.PercentDamage, PowerPercentFor(attack, usual));

    protected float PowerPercentFor(AttackData attack, float usual = 0) => ConditionData.ToPercentDamageModifierForAdditiveDamageRate(attack.damageRate,
        ConditionOf(BlessTag.Power)?.GetAdditiveDamageRateForBlessingGrade(Instance.GetGradeForTag(BlessTag.Power)) ?? usual);

    /// <summary>The attack grows with the power of the blessing. It stays registered at the end, since another copy may still use it.</summary>
    protected void AddDamage(AttackData attack, float usual = 0)
    {
        if (Hero.AttackSystem is not { } attacks) return;
        attacks.RegisterAttack(AttackType.Event, attack);
        Refresh();
        Listen(() => Instance.OnGradeUpgraded += Refresh, () => Instance.OnGradeUpgraded -= Refresh);
        AtEnd(() => attacks.UnregisterModifiersBySource(attack, this));

        void Refresh()
        {
            attacks.UnregisterModifiersBySource(attack, this);
            attacks.RegisterAttackModifier(attack, PowerFor(attack, usual));
        }
    }

    /// <summary>In place of what it gave to that stat before; 0 for nothing.</summary>
    protected void SetStat(StatType stat, ModifierType type, float value)
    {
        if (HasEnded || Hero.AttributeSystem is not { } stats) return;
        stats.RemoveModifiersFromSourceForStat(this, stat);
        if (value != 0) stats.AddModifier(stat, new(value, type, this, StatModifierLayer.Run));
        stats.ForceRecalculate();
    }

    /// <summary>Changes a stat for so many seconds of the blessings' time, best in <see cref="Boost"/>: whoever begins it anew must stop the old one first.</summary>
    protected IEnumerator Co_SetStat(StatType stat, ModifierType type, float value, float seconds)
    {
        SetStat(stat, type, value);
        try { yield return Wait.Seconds(BlessingTimeHelper.GetScaledDuration(seconds)); }
        finally { SetStat(stat, type, 0); }
    }

    /// <summary>The hero is stronger for a while. It ends what was begun so before, and the icon flashes.</summary>
    protected void Boost(IEnumerator steps)
    {
        _boost?.Stop();
        _boost = Run(steps);
        FlashIcon();
    }

    /// <summary>The enemy that was hit, also when it was a part of it. None for the dead, and for pots and walls.</summary>
    protected static Enemy? EnemyOf(IDamageable? target) => target?.Object is { IsAlive: true } struck && struck.GetInParents<Enemy>() is { IsDie: false } enemy ? enemy : null;

    /// <summary>The mark goes with that life of the enemy. It is no part of the body, which the next one gets.</summary>
    protected static SceneObject? Mark(Enemy enemy, SceneObject? mark)
    {
        mark?.Get<FollowingMark>()?.BeginFollow(enemy.Object);
        return mark;
    }

    /// <summary>The middle of its cell. Where it is, if it stands on none.</summary>
    protected static Vector3 CellOf(GridEntity who) => who.ThisGrid?.vector3Pos ?? new(who.Object.Position, 0);

    /// <summary>A hit hurts a moment longer. That is no new hit, so nothing else answers to it.</summary>
    protected void HurtMore(Enemy enemy, in DamageInfo hit, int damage, Template seen)
    {
        Pool.Get(seen, enemy.Object.Position);
        enemy.HealthSystem?.TakeDamage(new() { DamageAmount = damage, Attacker = Hero.Object, Target = enemy, HitPoint = hit.HitPoint, IncomingDirection = hit.IncomingDirection });
    }

    /// <summary>The hit that is being counted will be critical.</summary>
    protected void MakeCritical(AttackInstance attack)
    {
        attack.AddOneTimeModifier(new(this, BonusType.OnetimeCritical, 0));
        FlashIcon();
    }

    protected static bool Rolls(float chance) => Game.Of<IChance>().NextDouble() < chance;

    /// <summary>As <see cref="Rolls"/>, but the chance itself is enough.</summary>
    protected static bool RollsUpTo(float chance) => Game.Of<IChance>().Part() <= chance;

    /// <summary>It ends with the blessing, and runs its `finally` blocks then. Null when the hero can do nothing just now.</summary>
    protected Routine? Run(IEnumerator steps)
    {
        if (HasEnded || Hero is not { IsAlive: true, IsActive: true }) return null;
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

    /// <summary>What would burst in one moment with others bursts after them. It sounds better, and no step has to count all their hits.</summary>
    protected void InTurn(Action burst)
    {
        const float SecondsBetween = 0.03f, LongestWait = 0.4f;
        double wait = Math.Max(0, _nextTurn - Hero.Clock.Time);
        // Nobody would miss it among so many.
        if (wait > LongestWait) return;
        _nextTurn = Hero.Clock.Time + wait + SecondsBetween;
        if (wait > 0) Run(Co_Wait());
        else burst();

        IEnumerator Co_Wait()
        {
            yield return Wait.Seconds((float)wait);
            burst();
        }
    }

    /// <summary>The hero's attack on that place.</summary>
    protected void Strike(AttackData attack, Vector3 place, SfxId sound)
    {
        Hero.AttackSystem?.GenerateAttack(attack, Hero, targetingResult: new([place]));
        Sfx.PlayAt(sound, Hero.Object.Position);
        FlashIcon();
    }

    /// <summary>So many pieces fly from the enemy, each another way.</summary>
    protected void Scatter(AttackData attack, Enemy enemy, int pieces, AttackModifier? power = null)
    {
        const float Reach = 5, EighthTurn = MathF.Tau / 8;
        int[] ways = [0, 1, 2, 3, 4, 5, 6, 7];
        Game.Of<IChance>().Shuffle(ways);
        Vector3 from = new(enemy.Object.Position, 0);
        for (int i = 0; i < Math.Min(pieces, ways.Length); i++)
        {
            (float sin, float cos) = MathF.SinCos(ways[i] * EighthTurn);
            Hero.AttackSystem?.GenerateAttack(attack, enemy, power, new([from + Reach * new Vector3(cos, sin, 0)]));
        }
    }

    /// <summary>Sends out what carries an attack, and changes it once it is ready.</summary>
    protected void Launch(AttackData attack, Vector3 from, Vector3 to, Action<ModuleExecutor> change)
    {
        if (Hero.AttackSystem is { } attacks) attacks.Watch(attack, () => attacks.CreateModuleExecutor(attack, Hero, null, to, from, [PowerFor(attack)]), change);
    }

    /// <summary>The hero uses the attack as its record says. Whoever asked is shown what sets out to carry it.</summary>
    protected void Use(AttackData attack, Action<ModuleExecutor> sent, AttackModifier? modifier = null, TargetingResult? targets = null)
    {
        if (Hero.AttackSystem is { } attacks) attacks.Watch(attack, () => attacks.GenerateAttack(attack, Hero, modifier, targets), sent);
    }

    /// <summary>As large as it is strong.</summary>
    protected static void Scale(ModuleExecutor summoned, float strength) =>
        (summoned.spawnedVisualObject ?? summoned.visual ?? summoned.Object).LocalScale *= SummonKarmaPerformance.GetVisualScaleMultiplier(strength);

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

    /// <summary>Where the blessing can lay something down. Never under the hero.</summary>
    protected Grid? PickFreeCell(RoomController room)
    {
        List<Grid> free = room.GetBlessingSpawnGrids();
        free.Remove(Hero.ThisGrid!); // Nothing is removed for a hero without a cell.
        return free.Count == 0 ? null : Game.Of<IChance>().Pick(free);
    }

    protected void FlashIcon() => EventManager.Instance?.BroadcastBlessingEffect(Instance.BaseData.itemIcon);

    // A listener before this one may have ended the blessing, and whoever tells goes on to the end of his list.
    Action<T> UntilEnd<T>(Action<T> then) => told => { if (!HasEnded) then(told); };
    Action<T1, T2> UntilEnd<T1, T2>(Action<T1, T2> then) => (one, other) => { if (!HasEnded) then(one, other); };

    protected ConditionData? ConditionOf(BlessTag tag)
    {
        foreach (ConditionData condition in Instance.BaseData.buffEffect.possibleConditions)
            if (condition.possibleTag == tag) return condition;
        return null;
    }
}
