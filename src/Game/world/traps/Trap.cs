using System.Numerics;
using Engine;

/// <summary>
/// Lies on a cell and acts on those who walk there. Whoever flies passes over it, and enemies know it too well.
/// </summary>
public abstract class Trap : GridCover
{
    /// <summary>Which steps may trigger it.</summary>
    public TriggerCondition triggerCondition = TriggerCondition.OnEnter;

    public bool startsArmed = true;

    public bool IsArmed { get; private set; }
    public bool HasBeenTriggered { get; protected set; }

    /// <summary>Nothing comes of a step on it now, so a hero who was sent past it may take that way.</summary>
    public virtual bool IsHarmless => false;

    /// <summary>The room whose fights the trap takes part in.</summary>
    protected RoomController? OwnRoom { get; private protected set; }

    protected TrapLook Look => field ??= Object.Need<TrapLook>();

    /// <summary>
    /// What lies flat is covered by everything, also by the cells in which something is about to land.
    /// </summary>
    protected virtual bool StandsUp => false;

    protected bool IsInCombat => TrapCombatState.IsActiveCombat(OwnRoom);

    public override bool Initialize(Grid? newGrid)
    {
        ResetTrapRuntimeState();
        if (!base.Initialize(newGrid))
            return false;
        FindRoom();
        return true;
    }

    public override void UpdateSortingOrder()
    {
        if (StandsUp)
            base.UpdateSortingOrder();
    }

    public override void OnCharacterEnter(Character character)
    {
        if (triggerCondition.HasFlag(TriggerCondition.OnEnter) && Walks(character))
            TryTriggerEnter(character);
    }

    public override void OnCharacterLeave(Character character)
    {
        if (triggerCondition.HasFlag(TriggerCondition.OnLeave) && Walks(character))
            TryTriggerLeave(character);
    }

    /// <summary>Triggers it for somebody, however he moves.</summary>
    public void TryTriggerEnter(Character character)
    {
        if (!CanTrigger(character))
            return;
        HasBeenTriggered = true;
        OnTrapTriggeredEnter(character);
    }

    /// <inheritdoc cref="TryTriggerEnter"/>
    public void TryTriggerLeave(Character character)
    {
        if (!CanTrigger(character))
            return;
        HasBeenTriggered = true;
        OnTrapTriggeredLeave(character);
    }

    public virtual bool CanTrigger(Character? character) =>
        IsArmed && character is { IsAlive: true } && !character.HasTrapImmunity();

    public void Arm()
    {
        if (IsArmed)
            return;
        IsArmed = true;
        OnArmed();
    }

    public void Disarm()
    {
        if (!IsArmed)
            return;
        IsArmed = false;
        OnDisarmed();
    }

    public void ResetTrap(bool rearm)
    {
        HasBeenTriggered = false;
        if (rearm)
            Arm();
    }

    /// <summary>A trap begins anew each time, also from the pool or in a room that was left.</summary>
    protected override void Enabled()
    {
        FindRoom();
        ResetTrapRuntimeState();
    }

    protected override void Disabled() => OnTrapDisabled();

    protected void ResetTrapRuntimeState()
    {
        HasBeenTriggered = false;
        IsArmed = startsArmed;
        OnTrapRuntimeReset();
    }

    protected virtual void OnTrapRuntimeReset() { }

    protected virtual void OnTrapDisabled() { }

    protected virtual void OnArmed() { }

    protected virtual void OnDisarmed() { }

    protected abstract void OnTrapTriggeredEnter(Character character);

    protected virtual void OnTrapTriggeredLeave(Character character) { }

    /// <summary>Hits somebody who flies, too.</summary>
    protected void HitWhoeverStandsHere()
    {
        if (ThisGrid is { GridEntity: Character victim } cell)
            victim.HealthSystem.TakeDamage(
                TrapHit.On(victim.HealthSystem) with
                {
                    Attacker = Object,
                    Target = victim,
                    HitPoint = cell.vector3Pos,
                }
            );
    }

    /// <summary>Shows a hit where it hurts: not on enemies, and not on a hero whom traps spare.</summary>
    protected static void SpawnTrapProjectileHitEffect(Shape hitShape, IDamageable target, Vector3 hitPoint)
    {
        if (target.Faction == Faction.Enemy || hitShape.Object.GetInParents<Character>()?.HasTrapImmunity() == true)
            return;
        ObjectPoolManager.Instance.Get<Effect>(
            (int)EnviormentEffectType.PointAttack,
            new Vector2(hitPoint.X, hitPoint.Y),
            category: EffectCategory.Environment
        );
    }

    /// <summary>The trap is used up. Its cell and its room forget it.</summary>
    protected void Remove()
    {
        OwnRoom?.UnregisterGridCover(this);
        OwnRoom = null;
        GridClear();
        if (Object.IsActive)
            Pool.Return(Object);
    }

    void FindRoom() => OwnRoom = Object.GetInParents<RoomController>(alsoInactive: true);

    static bool Walks(Character character) =>
        character.MoveSystem
            is not {
                MoveType: MovementType.Flying
                    or MovementType.FlyingOnly
                    or MovementType.SlideFlying
                    or MovementType.SlideFlyingOnly
            };
}

[Flags]
public enum TriggerCondition
{
    None = 0,
    OnEnter = 1,
    OnLeave = 2,
    Both = 3,
}
