/// <summary>Events that effects can listen to. Once an effect has ended, it hears nothing more.</summary>
public abstract partial class BlessingEffect
{
    /// <summary>Any hit by the hero, including hits on pots and walls.</summary>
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

    /// <summary>Any critical hit, including the ticks of burning and bleeding.</summary>
    protected void OnCriticalHit(Action<IDamageable?, DamageInfo> then)
    {
        Action<IDamageable?, DamageInfo> hear = UntilEnd(then);
        Listen(() => Hero.AttackSystem.onCriticalHit += hear, () => Hero.AttackSystem.onCriticalHit -= hear);
    }

    /// <summary>Called before the damage of a hit is worked out, so that something can be added to it.</summary>
    protected void OnBeforeHit(Action<IDamageable?, AttackInstance> then)
    {
        Action<IDamageable?, AttackInstance> hear = UntilEnd(then);
        Listen(
            () => Hero.AttackSystem.onBeforeAttackApplied += hear,
            () => Hero.AttackSystem.onBeforeAttackApplied -= hear
        );
    }

    /// <summary>
    /// Called whenever the hero finishes a step. Karma can make a step count a second time, a moment later.
    /// </summary>
    protected void OnStep(Action then) => OnArrival(_ => FireOnStep(then));

    /// <summary>
    /// Called for finished steps for which <paramref name="isDue"/> is true. If karma repeats the effect, it isn't
    /// asked again.
    /// </summary>
    protected void OnStep(Func<bool> isDue, Action then) =>
        OnArrival(_ =>
        {
            if (isDue())
                FireOnStep(then);
        });

    /// <summary>
    /// Called whenever the hero finishes a step, with the cell that he has reached. Start the effect through
    /// <see cref="FireOnStep"/>, so that karma can repeat it.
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

    /// <summary>Starts what a step sets off: now, and again a moment later if karma repeats it.</summary>
    protected void FireOnStep(Action fire)
    {
        fire();
        KarmaRuntimeModifiers.TryRetriggerAfterMovementEffect(() =>
        {
            if (!HasEnded)
                fire();
        });
    }

    /// <summary>
    /// Called when a condition that the hero has caused, such as poison, hurts an enemy that survives it.
    /// </summary>
    protected void OnConditionHurts(Action<Enemy, ConditionData, int> then)
    {
        EventManager events = EventManager.Instance;
        void Hear(Character target, Character caster, DamageInfo damage, ConditionData condition, int grade)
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

    /// <summary>Called when a hit has cost the hero shield or life.</summary>
    protected void OnDamaged(Action<DamageInfo> then)
    {
        Action<DamageInfo> hear = UntilEnd(then);
        Listen(() => Hero.HealthSystem.OnDamaged += hear, () => Hero.HealthSystem.OnDamaged -= hear);
    }

    /// <summary>Called when the hero's life or maximum life has changed.</summary>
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
    /// Also called in the room in which a saved run is resumed. False for effects that would reset their saved count
    /// there.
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

    /// <summary>Called each time the charge of the hero's skill has grown by that many stages.</summary>
    /// <param name="stages">Read at each change, since it depends on the grade. 0 means never.</param>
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

    /// <summary>How many multiples of <paramref name="step"/> were passed between two charges.</summary>
    public static int ChargeSteps(float before, float now, float step) =>
        step > 0 && before < now ? (int)MathF.Floor(now / step) - (int)MathF.Floor(before / step) : 0;

    // An earlier listener may have ended this effect, but an event still calls everybody who was subscribed when it was
    // raised.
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
