using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Keeps the hero in view: it follows softly, can be held at a place or sent to one, and comes closer. The exact place
/// is kept here; only drawing rounds it to whole pixels. How much of a room it shows, <see cref="RoomFraming"/> knows.
/// </summary>
public partial class CameraController : Singleton<CameraController>
{
    public bool isFollowing = true;

    /// <summary>The part of the way that it makes up for, by the second.</summary>
    public float smoothSpeed = 10;

    Area? _stage;
    Ref<SceneObject> _target,
        _boss;

    Routine? _zoom;
    float? _zoomGoal;

    /// <summary>How many cells high it looked before anybody changed that.</summary>
    float? _originalHeight;

    Camera Lens => field ??= Object.Need<Camera>();
    RoomFraming Framing => field ??= new(this, Lens);

    internal SceneObject? Target => _target.Now;

    internal float OriginalHeight => _originalHeight ??= Lens.heightInCells;

    /// <summary>In cells, while a room is shown whole: a zoom comes back to this and not to the usual height.</summary>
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
    /// What lies over a lower corner of the window. The room's own corner is seen above it when the hero is near.
    /// </summary>
    public Area? Corner { get; set; }

    /// <summary>
    /// What lies along the upper edge of the window. The room's far wall is seen below it when the hero is near.
    /// </summary>
    public Area? Bar { get; set; }

    /// <summary>
    /// What a tall window says below the hero's numbers. Who stands at the far wall is seen below it.
    /// </summary>
    public Area? Goal { get; set; }

    /// <summary>
    /// The boss whose <see cref="Bar"/> it is. He is seen below it from as far as the hero can be seen too.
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
        if (GameManager.Instance.GetCharacterByIndex(0) is { } hero)
            SetTarget(hero.Object);
    }

    public void SetTarget(SceneObject? target) => _target = target;

    /// <summary>Follows that object and is there at once.</summary>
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
    /// Shows another place, that many cells high, until the loan is given back. Then all is as it was.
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

    /// <summary>How large a cell will be on the canvas, wherever a change of zoom is now.</summary>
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
        float part = Math.Clamp(smoothSpeed * Clock.Delta, 0, 1);
        Framing.ComeNearer();
        Framing.MakeWay();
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
