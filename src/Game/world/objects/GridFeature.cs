using Engine;

/// <summary>
/// A thing that occupies a cell: a wall, pot, box, chest or altar. Each hit takes one point of its durability.
/// </summary>
public partial class GridFeature : GridEntity, IDamageable, IChecksTemplate
{
    public BreakType breakType = BreakType.UnBreakable;

    /// <summary>
    /// A value in a file has no effect: <see cref="SetSortOrder"/> sets it whenever the thing is placed.
    /// </summary>
    public SortingOrder sortOder = SortingOrder.Feature;
    public Faction thisFaction = Faction.Neutral;
    public int maxDurability = 1;

    protected readonly List<GridAttachment> attachments = [];
    protected int currentDurability;
    protected bool isHittable = true;
    protected bool isBeingDestroyed;

    /// <summary>The life for which the thing was made whole. The pool gives it a new one.</summary>
    int? _preparedLife;

    /// <summary>Tells the durability that is left, and the full one.</summary>
    public event Action<int, int>? OnDurabilityChanged;

    /// <summary>The thing was broken in play. Not raised when the room around it is torn down.</summary>
    public event Action? Broken;

    public virtual bool IsHittable => isHittable;
    public virtual bool IsImmortal => false;
    public virtual float CurrentDurability => currentDurability;
    public virtual float MaxDurability => maxDurability;
    public virtual Faction Faction => thisFaction;
    public virtual BreakType FeatureBreakType => breakType;

    internal bool IsBreakable => FeatureBreakType is BreakType.SoftBreakable or BreakType.AttackBreakable;

    /// <summary>
    /// Whether a blow at it now would cost the player something, and may only be one too many. Then it doesn't count.
    /// </summary>
    internal virtual bool IsSpared => false;

    /// <summary>A hero who dashes into it hits it. Walls are an exception.</summary>
    public virtual bool BreaksByDash => IsHittable;

    public virtual bool ReleaseToPoolOnRoomTeardown => false;

    /// <summary>
    /// The word under which the room's save notes that the thing is gone. Null for things that always come back.
    /// </summary>
    protected virtual string? ConsumedSourceType => null;

    protected Sprite? thisRenderer { get; private set; }

    protected internal RoomController? OwnRoom => Object.GetInParents<RoomController>(alsoInactive: true);

    /// <summary>The room whose save notes that the thing is gone, and the thing's key there.</summary>
    (RoomController Room, string Key)? Record =>
        ConsumedSourceType is { } source && ThisGrid is { } cell && OwnRoom is { } room
            ? (room, RoomRngKeyUtility.BuildGridObjectKey(room.roomData, source, cell.pos))
            : null;

    public override bool Initialize(Grid? newGrid)
    {
        // A thing that comes back from the pool is whole again.
        if (_preparedLife != Life)
            Prepare();
        bool isPlaced = base.Initialize(newGrid);
        if (isPlaced)
            StopPushMove();
        SetSortOrder();
        UpdateSortingOrder();
        TryDestroyIfAlreadyConsumed();
        return isPlaced;
    }

    public override bool GridClear()
    {
        StopPushMove();
        return base.GridClear();
    }

    public override bool BlocksMovement(MovementType moveType) => FeatureBreakType != BreakType.SoftBreakable;

    public virtual DamageTaken TakeDamage(DamageInfo info)
    {
        if (!isHittable)
        {
            Sturdy.Of(this)?.Knock(Object.Position);
            return default;
        }
        var taken = new DamageTaken(Math.Min(1, currentDurability));
        SetDurability(currentDurability - 1);
        if (currentDurability > 0)
            return taken;
        currentDurability = 0;
        BreakObstacle();
        return taken;
    }

    public virtual void BreakObstacle()
    {
        if (isBeingDestroyed)
            return;
        isBeingDestroyed = true;
        bool isTornDown = IsTornDown;
        if (!isTornDown)
            Broken.Tell("room", this);
        if (!StageManager.IsSideRoomTeardownInProgress)
            KarmaManager.Instance.NotifyDestructibleBroken(this);
        if (!isTornDown && Record is var (room, key))
            room.MarkObjectConsumed(key, persistImmediately: false);
        foreach (GridAttachment attachment in attachments.ToArray())
            attachment.ClearAndDestroy();
        Vanish();
    }

    public virtual void SetSortOrder() => sortOder = SortingOrder.Feature;

    public virtual void UpdateSortingOrder()
    {
        if (thisRenderer is not null && ThisGrid is not null)
            thisRenderer.order = sortOder.InRow(ThisGrid.y);
    }

    public void RegisterAttachment(GridAttachment attachment)
    {
        if (!attachments.Contains(attachment))
            attachments.Add(attachment);
    }

    public void UnregisterAttachment(GridAttachment attachment) => attachments.Remove(attachment);

    /// <summary>Refuses a template without a shape, since shots would fly through it.</summary>
    public void Check(Template template, ContentCheck check)
    {
        if (template.Get<Shape>() is null)
            check.Mistake($"{GetType().Name} needs a <BoxShape/> or <CircleShape/>, or nothing hits it");
    }

    protected override void Created()
    {
        thisRenderer = Object.GetInChildren<Sprite>();
        Prepare();
    }

    /// <summary>
    /// Ends a push at once. Otherwise the thing would stand between two cells when the hero comes back.
    /// </summary>
    protected override void Disabled() => _pushMoveTween?.Kill(atEnd: true);

    /// <summary>
    /// Leaves something where the thing was, such as rubble. Also called when the room is built again.
    /// </summary>
    protected virtual void LeaveTrace() { }

    protected void SetDurability(int durability)
    {
        currentDurability = durability;
        OnDurabilityChanged?.Invoke(durability, maxDurability);
    }

    /// <summary>Removes the thing without breaking it.</summary>
    protected void Vanish()
    {
        GridClear();
        isHittable = false;
        Object.Destroy();
    }

    /// <summary>A thing that was used up before the room was built again doesn't come back.</summary>
    void TryDestroyIfAlreadyConsumed()
    {
        if (Record is not var (room, key) || !room.IsObjectConsumed(key))
            return;
        LeaveTrace();
        Vanish();
    }

    void Prepare()
    {
        _preparedLife = Life;
        isBeingDestroyed = false;
        attachments.Clear();
        isHittable = FeatureBreakType is not (BreakType.UnBreakable or BreakType.Interact);
        SetDurability(Math.Max(0, maxDurability));
    }
}

public enum BreakType
{
    /// <summary>Breaks when it is touched, so it blocks nobody.</summary>
    SoftBreakable = 0,
    AttackBreakable = 1,
    UnBreakable = 2,
    Interact = 3,

    /// <summary>The number of kinds, not a kind itself.</summary>
    Total = 4,
}
