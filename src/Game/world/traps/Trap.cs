using System.Numerics;
using Engine;

/// <summary>Lies on a cell and acts on characters who walk there. It spares those who fly, and enemies.</summary>
public abstract class Trap : GridCover
{
    /// <summary>Which steps may trigger it.</summary>
    public TriggerCondition triggerCondition = TriggerCondition.OnEnter;

    public bool startsArmed = true;

    Ref<SceneObject> _red;

    public bool IsArmed { get; private set; }
    public bool HasBeenTriggered { get; protected set; }

    /// <summary>A step on it does no harm now, so a hero who was sent somewhere may walk over it.</summary>
    public virtual bool IsHarmless => false;

    /// <summary>The trap acts when there is a fight in this room.</summary>
    protected RoomController? OwnRoom { get; private protected set; }

    protected TrapLook Look => field ??= Object.Need<TrapLook>();

    /// <summary>
    /// False for flat traps: everything else is drawn over them, including the marks of cells that are about to be hit.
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

    /// <summary>Triggers the trap for a character, even if he flies.</summary>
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
        IsArmed && character is { IsAlive: true } && !Spares(character);

    /// <summary>Whether it never does anything to that character.</summary>
    public virtual bool Spares(Character character) => character.HasTrapImmunity();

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

    /// <summary>
    /// A trap starts afresh each time that it is switched on: from the pool, or when the hero comes back to its room.
    /// </summary>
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

    /// <summary>
    /// Reddens the cell for a hero who stands on it, since his body hides how the trap itself looks. Called in each
    /// step until the trap strikes: he may come later, or the fight may end.
    /// </summary>
    protected void WarnWhoeverStandsHere(double secondsLeft)
    {
        if (!IsInCombat)
            Pool.Return(_red.Now);
        else if (_red.Now is null && ThisGrid is { GridEntity: Player hero } cell && !hero.HasTrapImmunity())
            _red = DangerArea.Show(cell, (float)secondsLeft);
    }

    /// <summary>
    /// Says what such a trap does, once for each player. Its picture tells which of the things here it is.
    /// </summary>
    protected static void Tell(string about, Picture seen) =>
        Game.Own<FirstNotes>().TellInFight(about, () => $"<sprite={seen.Name}> {Game.Of<Texts>().Get(about)}");

    /// <summary>Hits the character on this cell, even if he flies.</summary>
    protected void HitWhoeverStandsHere()
    {
        if (ThisGrid is { } cell && Character.StruckOn(cell) is { } victim)
            victim.HealthSystem.TakeDamage(
                TrapHit.On(victim.HealthSystem) with
                {
                    Attacker = Object,
                    Target = victim,
                    HitPoint = cell.vector3Pos,
                }
            );
    }

    /// <summary>
    /// Shows a hit, but only on targets that it hurts: not on enemies, and not on a hero who is immune to traps.
    /// </summary>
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

    /// <summary>Removes a trap that is used up from its cell and its room.</summary>
    protected void Remove()
    {
        OwnRoom?.UnregisterGridCover(this);
        GridClear();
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
