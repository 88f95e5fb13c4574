using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Keeps the hero in view: the camera follows softly, can be held at a place or sent to one, and can come closer. Its
/// exact place is kept here, and only drawing rounds it to whole pixels. <see cref="RoomFraming"/> decides how much of
/// a room it shows.
/// </summary>
public partial class CameraController : Singleton<CameraController>
{
    public bool isFollowing = true;

    /// <summary>
    /// How quickly the camera follows: the part of the way to the hero that it makes up for in a second.
    /// </summary>
    public float smoothSpeed = 10;

    Area? _stage;
    Ref<SceneObject> _target,
        _boss;

    Routine? _zoom;
    float? _zoomGoal;

    /// <summary>How many cells high the view was before anything changed it.</summary>
    float? _originalHeight;

    Camera Lens => field ??= Object.Need<Camera>();
    RoomFraming Framing => field ??= new(this, Lens);

    internal SceneObject? Target => _target.Now;

    internal float OriginalHeight => _originalHeight ??= Lens.heightInCells;

    /// <summary>
    /// The height of the view in cells while a room is shown whole. A zoom comes back to this and not to the usual
    /// height.
    /// </summary>
    internal float? WholeRoomHeight { get; set; }

    /// <summary>
    /// The part of the world that is worth seeing. While it follows, the camera shows little around it.
    /// </summary>
    public Area? Stage
    {
        get => _stage;
        set
        {
            _stage = value;
            Framing.Begin();
            if (Lens.leastShape > 0)
                Lens.leastShape = Framing.BestShape();
        }
    }

    /// <summary>
    /// The room has a boss, who is seen from wherever the hero begins. To be set before the room's <see cref="Stage"/>.
    /// </summary>
    public bool HasBoss { get; set; }

    /// <summary>
    /// What a thumb hides, on the canvas. The hero keeps out of it, and as much of the room as there is place for.
    /// </summary>
    public Area? Thumb { get; set; }

    /// <summary>
    /// What covers a lower corner of the window. When the hero is near, the room's own corner is seen above it.
    /// </summary>
    public Area? Corner { get; set; }

    /// <summary>
    /// What covers the upper edge of the window. When the hero is near, the room's far wall is seen below it.
    /// </summary>
    public Area? Bar { get; set; }

    /// <summary>
    /// The goal that a tall window shows below the hero's numbers. A hero at the far wall is seen below it.
    /// </summary>
    public Area? Goal { get; set; }

    /// <summary>
    /// The boss to whom the <see cref="Bar"/> belongs. He is seen below it, as long as the hero is in view too.
    /// </summary>
    public SceneObject? Boss
    {
        get => _boss.Now;
        set => _boss = value;
    }

    /// <summary>While it is set, nothing else moves the camera.</summary>
    public Vector2? FixedWorldPosition { get; private set; }

    /// <summary>Follows the first hero.</summary>
    public void FallowStart()
    {
        if (GameManager.Instance.ActivePlayer is { } hero)
            SetTarget(hero.Object);
    }

    public void SetTarget(SceneObject? target) => _target = target;

    /// <summary>Follows that object, and goes there at once.</summary>
    public void PrepareFollowTargetImmediate(SceneObject? target)
    {
        if (target is null)
            return;
        Game.Tweens.Kill(this);
        SetTarget(target);
        SnapToTargetImmediate();
    }

    public void SnapToTargetImmediate()
    {
        if (_target.Now is not { } target)
            return;
        StopShake();
        isFollowing = true;
        Object.Position = Framing.BestPlace(target.Position);
    }

    public void SetFixedWorldPosition(Vector2 worldPosition)
    {
        if (FixedWorldPosition is null)
            Game.Tweens.Kill(this);
        FixedWorldPosition = Object.Position = worldPosition;
    }

    public void ClearFixedWorldPosition() => FixedWorldPosition = null;

    /// <summary>
    /// Shows another place, that many cells high, until the loan is disposed of. Then everything is as before.
    /// </summary>
    public CameraLoan Lend(Vector2 worldPosition, float heightInCells) =>
        new(this, Lens, worldPosition, heightInCells, _zoomGoal);

    /// <summary>
    /// Goes there, also while the game is paused, and stays until <see cref="isFollowing"/> is set again.
    /// </summary>
    public Tween MoveToWorldPosition(Vector2 worldPosition, float duration)
    {
        Game.Tweens.Kill(this);
        isFollowing = false;
        Vector2 from = Object.Position;
        return Game
            .Tweens.Run(this, duration, part => Object.Position = Vector2.Lerp(from, worldPosition, part))
            .With(Ease.InOutQuad)
            .InRealTime();
    }

    /// <summary>How large a cell is on the canvas at that zoom, even while the zoom is still changing.</summary>
    public float UnitsPerCellAt(float multiplier) =>
        Lens.UnitsPerCell * Lens.heightInCells / OriginalHeight * multiplier;

    /// <summary>2 for twice as near.</summary>
    public void SetZoom(float multiplier)
    {
        StopZoom();
        Lens.heightInCells = OriginalHeight / multiplier;
    }

    public void ZoomTo(float multiplier, float duration) => Zoom(OriginalHeight / multiplier, duration);

    /// <summary>Goes back to the usual zoom, and does so at once while the scene is being left.</summary>
    public void RestoreZoom(float duration)
    {
        if (IsActive)
            Zoom(WholeRoomHeight ?? OriginalHeight, duration);
        else
            SetZoom(1);
    }

    protected override void LateUpdate()
    {
        // Slow motion is there to see more, so the camera doesn't wait for it.
        float part = Clock.Scale > 0 ? Math.Clamp(smoothSpeed * Clock.StepSeconds, 0, 1) : 0;
        Framing.ComeNearer();
        Framing.MakeWay();
        Framing.MakeWayForGoal();
        if (Lens.leastShape > 0)
            Lens.leastShape = float.Lerp(Lens.leastShape, Framing.BestShape(), part);
        if (FixedWorldPosition is { } place)
            Object.Position = place;
        else if (isFollowing && _target.Now is { } target)
            Object.Position = Vector2.Lerp(Object.Position, Framing.BestPlace(target.Position), part);
    }

    internal void StopZoom()
    {
        _zoom?.Stop();
        _zoomGoal = null;
    }

    void Zoom(float height, float duration)
    {
        StopZoom();
        _zoomGoal = height;
        _zoom = Run(Co_Zoom(height, duration));
    }

    IEnumerator Co_Zoom(float height, float duration)
    {
        float from = Lens.heightInCells;
        double start = Clock.RealTime;
        while (!Clock.IsRealOver(start + duration))
        {
            float part = (float)((Clock.RealTime - start) / duration);
            Lens.heightInCells = float.Lerp(from, height, Ease.Soft.At(part));
            yield return null;
        }
        Lens.heightInCells = height;
        _zoomGoal = null;
    }
}
