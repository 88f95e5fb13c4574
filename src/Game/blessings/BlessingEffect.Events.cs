/// <summary>What effects can listen to. They hear nothing more once they have ended.</summary>
public abstract partial class BlessingEffect
{
    /// <summary>Any hit of the hero, also on pots and walls.</summary>
    protected void OnHit(Action<IDamageable?, DamageInfo> then)
    {
        Action<IDamageable?, DamageInfo> hear = UntilEnd(then);
        Listen(() => Hero.AttackSystem.onAttackHit += hear, () => Hero.AttackSystem.onAttackHit -= hear);
    }

    protected void OnNormalHit(Action<IDamageable?, DamageInfo> then)
    {
        Action<IDamageable?, DamageInfo> hear = UntilEnd(then);
        Listen(() => Hero.AttackSystem.onNormalAttackHit += hear, () => Hero.AttackSystem.onNormalAttackHit -= hear);
    }

    protected void OnAreaHit(Action<IDamageable?, DamageInfo> then)
    {
        Action<IDamageable?, DamageInfo> hear = UntilEnd(then);
        Listen(() => Hero.AttackSystem.onAreaAttackHit += hear, () => Hero.AttackSystem.onAreaAttackHit -= hear);
    }

    /// <summary>Any critical hit, also the ticks of a fire or a bleeding.</summary>
    protected void OnCriticalHit(Action<IDamageable?, DamageInfo> then)
    {
        Action<IDamageable?, DamageInfo> hear = UntilEnd(then);
        Listen(() => Hero.AttackSystem.onCriticalHit += hear, () => Hero.AttackSystem.onCriticalHit -= hear);
    }

    /// <summary>The moment to add something to a hit, before its damage is counted.</summary>
    protected void OnBeforeHit(Action<IDamageable?, AttackInstance> then)
    {
        Action<IDamageable?, AttackInstance> hear = UntilEnd(then);
        Listen(
            () => Hero.AttackSystem.onBeforeAttackApplied += hear,
            () => Hero.AttackSystem.onBeforeAttackApplied -= hear
        );
    }

    /// <summary>
    /// Called at each finished step of the hero. Karma can let the step count once more a moment later.
    /// </summary>
    protected void OnStep(Action then) => OnArrival(_ => FireOnStep(then));

    /// <summary>Some finished steps of the hero. Karma repeats what comes of them, and doesn't ask again.</summary>
    protected void OnStep(Func<bool> isDue, Action then) =>
        OnArrival(_ =>
        {
            if (isDue())
                FireOnStep(then);
        });

    /// <summary>
    /// Called at each finished step with the cell to which it led. What comes of it goes through <see
    /// cref="FireOnStep"/>.
    /// </summary>
    protected void OnArrival(Action<Grid> then)
    {
        void Hear(Character hero, Grid reached)
        {
            if (!HasEnded)
                then(reached);
        }
        Listen(() => Hero.MoveSystem.OnMoveEnd += Hear, () => Hero.MoveSystem.OnMoveEnd -= Hear);
    }

    /// <summary>Does what a step sets off: now, and if karma wants it once more a moment later.</summary>
    protected void FireOnStep(Action fire)
    {
        fire();
        KarmaRuntimeModifiers.TryRetriggerAfterMovementEffect(() =>
        {
            if (!HasEnded)
                fire();
        });
    }

    /// <summary>A condition that the hero has brought upon an enemy has hurt it, and it lives.</summary>
    protected void OnConditionHurts(Action<Enemy, ConditionData, int> then)
    {
        EventManager events = EventManager.Instance;
        void Hear(Character? target, Character? caster, DamageInfo damage, ConditionData condition, int grade)
        {
            if (
                !HasEnded
                && caster == Hero
                && target is Enemy { IsDie: false } enemy
                && condition.statusTypeToApply != StatusType.None
            )
                then(enemy, condition, grade);
        }
        Listen(() => events.OnStatusEffectDotDamage += Hear, () => events.OnStatusEffectDotDamage -= Hear);
    }

    /// <summary>A hit has taken shield or life from the hero.</summary>
    protected void OnDamaged(Action<DamageInfo> then)
    {
        Action<DamageInfo> hear = UntilEnd(then);
        Listen(() => Hero.HealthSystem.OnDamaged += hear, () => Hero.HealthSystem.OnDamaged -= hear);
    }

    /// <summary>The hero has more or less life, or room for it.</summary>
    protected void OnLifeChanged(Action then)
    {
        void HearLife(int now, int before, int most)
        {
            if (!HasEnded)
                then();
        }
        void HearMost(float most)
        {
            if (!HasEnded)
                then();
        }
        Listen(
            () => Hero.HealthSystem.OnHealthChanged += HearLife,
            () => Hero.HealthSystem.OnHealthChanged -= HearLife
        );
        Listen(
            () => Hero.AttributeSystem.OnMaxHpCalculated += HearMost,
            () => Hero.AttributeSystem.OnMaxHpCalculated -= HearMost
        );
    }

    protected void OnShieldChanged(Action then)
    {
        void Hear(int shield)
        {
            if (!HasEnded)
                then();
        }
        Listen(() => Hero.HealthSystem.OnShieldChanged += Hear, () => Hero.HealthSystem.OnShieldChanged -= Hear);
    }

    protected void OnEnemyDied(Action<Enemy> then)
    {
        EventManager events = EventManager.Instance;
        Action<Enemy> hear = UntilEnd(then);
        Listen(() => events.OnEnemyDied += hear, () => events.OnEnemyDied -= hear);
    }

    protected void OnGoldChanged(Action then)
    {
        ItemManager items = ItemManager.Instance;
        void Hear(int gold)
        {
            if (!HasEnded)
                then();
        }
        Listen(() => items.OnGoldChanged += Hear, () => items.OnGoldChanged -= Hear);
    }

    /// <param name="alsoResumed">
    /// Also the room in which a saved run goes on. What counts something there has kept its count.
    /// </param>
    protected void OnRoomEnter(Action then, bool alsoResumed = false)
    {
        EventManager events = EventManager.Instance;
        void Hear(Room room)
        {
            if (!HasEnded && (alsoResumed || !events.IsRoomResumed))
                then();
        }
        Listen(() => events.OnRoomEnter += Hear, () => events.OnRoomEnter -= Hear);
    }

    protected void OnRoomExit(Action then)
    {
        EventManager events = EventManager.Instance;
        void Hear(Room room)
        {
            if (!HasEnded)
                then();
        }
        Listen(() => events.OnRoomExit += Hear, () => events.OnRoomExit -= Hear);
    }

    /// <summary>Called once for every so many stages of the skill's charge.</summary>
    /// <param name="stages">Asked each time, as it may grow; 0 for never.</param>
    protected void OnChargeSteps(Func<float> stages, Action then)
    {
        void Hear(float before, float now, int most)
        {
            int steps = Hero.UsesActiveSkillChargeBar ? ChargeSteps(before, now, stages()) : 0;
            for (int step = 0; step < steps && !HasEnded; step++)
                then();
        }
        Listen(
            () => Hero.thisController.OnChargeProgressIncreased += Hear,
            () => Hero.thisController.OnChargeProgressIncreased -= Hear
        );
    }

    /// <summary>How many whole steps lie between two charges.</summary>
    public static int ChargeSteps(float before, float now, float step) =>
        step > 0 && before < now ? (int)MathF.Floor(now / step) - (int)MathF.Floor(before / step) : 0;

    // A listener before this one may have ended the blessing, and whoever tells goes on to the end of his list.
    Action<T> UntilEnd<T>(Action<T> then) =>
        told =>
        {
            if (!HasEnded)
                then(told);
        };

    Action<T1, T2> UntilEnd<T1, T2>(Action<T1, T2> then) =>
        (one, other) =>
        {
            if (!HasEnded)
                then(one, other);
        };
}
