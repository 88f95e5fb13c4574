using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// A way out of a room. Its gate is shut while there is a fight, and opens when the room is cleared. The hero leaves by
/// stepping on it (<see cref="PortalExit"/>).
/// </summary>
public class Portal : GridCover, IInteractable
{
    public PortalType portalType;

    /// <summary>
    /// The portal opens when its room is cleared. Without this it is open from the start, except in a boss's room.
    /// </summary>
    public bool lockedByDefault = true;

    /// <summary>
    /// The first animator below the portal, unless the file names another. Without any, the gate works but can't be
    /// seen.
    /// </summary>
    public Animator? portalAnimator;
    public string openBoolName = "IsOpen",
        openTriggerName = "Open",
        closeTriggerName = "Close";

    /// <summary>An animator with this parameter shows the hero riding away before he is gone.</summary>
    public string upBoolName = "Up";

    /// <summary>Seen while the gate is open.</summary>
    public SceneObject? light;

    /// <summary>
    /// Stands on the cell while the gate is shut. It is made below <see cref="blockerParent"/>, or else below the
    /// portal.
    /// </summary>
    public Template? blockerPrefab;
    public SceneObject? blockerParent;

    /// <summary>Real seconds from the first movement of the gate until somebody can pass.</summary>
    public float portalUnlockDelay = 0.8f;

    /// <summary>Seconds of the ride.</summary>
    public float enterDelay = 1.3f;

    /// <summary>Something else than the room has opened the gate, so it no longer follows the room.</summary>
    protected bool manuallyOpened;

    readonly LeftThings _left = new();
    RoomController? _ownerRoom;
    ElevatorGridEntity? _blocker;
    Routine? _unlocking;

    public bool IsOpen { get; protected set; }
    public bool IsLocked => !IsOpen;
    public PortalType Type => portalType;

    /// <summary>The gate is moving, and the hero can pass soon.</summary>
    public bool IsOpening => IsOpen && !IsPassable;

    /// <summary>
    /// The gate is moving, and the hero waits in front of it and then goes through, unless the player is only striking
    /// on.
    /// </summary>
    internal bool IsAwaited => IsOpening && !IsStruckOn;

    /// <summary>The gate has opened completely.</summary>
    protected bool IsPassable { get; set; }

    /// <summary>The hero is on his way through.</summary>
    protected internal bool IsProcessingEnter { get; set; }

    /// <summary>The room of the portal, even before it is placed.</summary>
    protected internal RoomController? OwnerRoom =>
        _ownerRoom ?? Object.GetInParents<RoomController>(alsoInactive: true);

    /// <summary>
    /// The player is still pressing as in the fight. That leads nobody through, who would leave the room without
    /// wanting to.
    /// </summary>
    static bool IsStruckOn => Game.Own<HeroBlows>().IsStillStriking;

    PortalExit Exit => field ??= new(this);

    /// <summary>Sets where the portal leads. One to a secret room keeps its type.</summary>
    public void PortalInitialize(PortalType type)
    {
        if (portalType != PortalType.ToSpecificFloor)
            portalType = type;
    }

    public override bool Initialize(Grid? newGrid)
    {
        bool isPlaced = base.Initialize(newGrid);
        BindRoom();
        SyncWithRoomState(immediate: true);
        return isPlaced;
    }

    public override bool BlocksMovement(MovementType moveType) =>
        IsProcessingEnter || !IsPassable || _left.HoldHeroBack || IsStruckOn;

    /// <summary>Called when the hero touches the gate or walks against it, and can't pass yet.</summary>
    public virtual void Interact(Player player)
    {
        if (IsPassable)
            _left.Tell();
        else if (IsAwaited && ThisGrid is { } cell)
            player.thisController.Use(cell);
        if (IsOpen || OwnerRoom is not { IsCleared: false })
            return;
        Sfx.PlayAt(SfxId.UI_Error, Object.Position);
        InGameMessageManager.Instance.ShowLocalizedMessage("UI_Foes_First", Object, InGameMessageManager.Warning);
    }

    public virtual void Lock() => SetGateState(false, immediate: false);

    /// <summary>
    /// Opens the gate if nothing else keeps it shut. <see cref="SetGateState"/> opens it in any case.
    /// </summary>
    public virtual void Unlock() => SyncWithRoomState(immediate: false);

    /// <summary>Opens or shuts the gate, depending on what is happening in the room.</summary>
    public void SyncWithRoomState(bool immediate)
    {
        if (manuallyOpened)
            return;
        bool wasOpen = IsOpen;
        SetGateState(ShouldBeOpen(OwnerRoom ?? GameManager.Instance.CurrentRoom), immediate);
        if (IsOpen && !wasOpen && !immediate)
            Sfx.PlayAt(SfxId.World_Lift_Open, Object.Position);
    }

    /// <param name="immediate">
    /// Shuts the gate without an animation. Opening always takes its time, so that the player sees it.
    /// </param>
    public virtual void SetGateState(bool open, bool immediate)
    {
        bool snaps = immediate && !open;
        if (!snaps && open == IsOpen)
            return;
        IsOpen = open;
        ShowGate(isShutAtOnce: snaps);
        _unlocking?.Stop();
        if (open)
        {
            RemoveBlocker();
            _unlocking = Run(Co_LetThrough());
        }
        else
        {
            IsPassable = false;
            PutBlocker();
        }
    }

    public override void OnCharacterEnter(Character character)
    {
        if (character is not Player hero || IsProcessingEnter)
            return;
        _left.HeroGoes();
        Exit.Take(hero);
    }

    public override void OnCharacterLeave(Character character) { }

    /// <summary>
    /// Looks for what the hero would leave behind: at every gate for an altar, and for all other things at a golden one
    /// and for newcomers, who don't know yet that there is no way back.
    /// </summary>
    protected override void Update()
    {
        bool isForGood = portalType == PortalType.ToSpecificFloor || FirstRuns.AreNow;
        // When the hero has left, there is nothing more to tell.
        bool isPlayed = GameManager.Instance is { onGameStop: false, onTransition: false };
        if (IsPassable && isPlayed && ThisGrid is { } cell && OwnerRoom is { } room)
            _left.Look(room, cell, isForGood);
    }

    protected override void Created()
    {
        base.Created();
        portalAnimator ??= Object.GetInChildren<Animator>(alsoInactive: true);
    }

    protected override void Enabled()
    {
        BindRoom();
        SyncWithRoomState(immediate: true);
        TutorialManager.Instance.OnTutorialStepCompleted += StepCompleted;
        EventManager.Instance.OnWallBroken += _left.WallFell;
    }

    /// <summary>A portal that stands in the room's own file, and not in its plan, finds its cell itself.</summary>
    protected override void Started()
    {
        if (ThisGrid is null && GridRepository.Instance.CellAt(Object.Position) is { } cell)
            Initialize(cell);
    }

    protected override void Disabled()
    {
        if (_ownerRoom is { } room)
            room.LockChanged -= RoomChanged;
        _ownerRoom = null;
        TutorialManager.Instance.OnTutorialStepCompleted -= StepCompleted;
        EventManager.Instance.OnWallBroken -= _left.WallFell;
        // The routine that lets the hero through ends here. Without this the gate would look open for ever and let
        // nobody pass.
        if (!IsPassable)
            IsOpen = false;
        RemoveBlocker();
    }

    /// <summary>False for gates that something else than the room opens.</summary>
    protected virtual bool ShouldFollowClearState(RoomController? room) =>
        lockedByDefault || room?.Type == RoomType.Boss;

    protected virtual void StepCompleted(TutorialStepType step)
    {
        if (TutorialManager.Instance.Steps[step].opensGateOf is not null)
            SyncWithRoomState(immediate: false);
    }

    /// <summary>The last lesson of that room hasn't been taught, so the gate stays shut.</summary>
    static bool IsLessonAhead(RoomType room) =>
        GameManager.Instance.CurrentState == GameManager.GameState.Tutorial
        && TutorialManager.Instance is var lessons
        && lessons.Steps.Values.Any(step => step.opensGateOf == room && !lessons.IsStepCompleted(step.stepType));

    /// <summary>Nothing else decides it, except for gates that are opened by hand.</summary>
    bool ShouldBeOpen(RoomController? room)
    {
        RoomType type = room?.Type ?? RoomType.Empty;
        bool isFight = room is { IsLocked: true, HasLivingEnemies: true };
        if (portalType == PortalType.ToSpecificFloor || type is RoomType.Blessing or RoomType.Pot)
            return !isFight;
        if (
            IsLessonAhead(type)
            || type == RoomType.Lobby
            || GameManager.Instance.CurrentState == GameManager.GameState.Camp
            || StageManager.Instance.GetActiveStageType() == StageType.Camp
        )
            return false;
        return ShouldFollowClearState(room) ? room is { IsLocked: false } : !lockedByDefault && !isFight;
    }

    void BindRoom()
    {
        if (_ownerRoom is not null || Object.GetInParents<RoomController>(alsoInactive: true) is not { } room)
            return;
        _ownerRoom = room;
        room.LockChanged += RoomChanged;
    }

    void RoomChanged() => SyncWithRoomState(immediate: false);

    void ShowGate(bool isShutAtOnce)
    {
        if (light is not null)
            light.IsOn = IsOpen;
        if (portalAnimator is not { IsActive: true } animator)
            return;
        animator.SetBool(openBoolName, IsOpen);
        if (isShutAtOnce)
        {
            animator.Play("Closed", 1);
            return;
        }
        animator.SetTrigger(IsOpen ? openTriggerName : closeTriggerName);
        animator.ResetTrigger(IsOpen ? closeTriggerName : openTriggerName);
    }

    void PutBlocker()
    {
        if (blockerPrefab is null || ThisGrid is not { } cell || _blocker is { IsAlive: true })
            return;
        SceneObject made = blockerPrefab.Copy(blockerParent ?? Object);
        made.Position = new(cell.x, cell.y);
        _blocker = made.Need<ElevatorGridEntity>();
        // Somebody stands there. The gate is shut even without the blocker.
        if (!_blocker.Initialize(cell))
            RemoveBlocker();
    }

    void RemoveBlocker()
    {
        if (_blocker is { IsAlive: true } blocker)
            blocker.DespawnSelf();
        _blocker = null;
    }

    IEnumerator Co_LetThrough()
    {
        yield return Wait.RealSeconds(portalUnlockDelay);
        IsPassable = true;
    }
}
