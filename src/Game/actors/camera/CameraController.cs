using System.Numerics;
using Engine;

/// <summary>
/// Keeps the hero in view: it follows softly, can be held at a place or sent to one, and comes closer. The exact place
/// is kept here; only drawing rounds it to whole pixels. Shaking has a file of its own.
/// </summary>
public partial class CameraController : Singleton<CameraController>
{
    static readonly Vector2 _cellsAround = new(0.2f, 1.9f),
        _cellsAroundInWide = new(0.2f, 1.3f);

    const float FewestColumns = 9.4f,
        UsualColumns = 11.25f,
        MostColumns = 11.25f,
        FewestRows = 16,
        UsualRows = 15.5f,
        MostRows = 19,
        HiddenRows = 2.8f,
        NothingBelow = 1,
        BelowBar = 0.3f;
    const float MostRowsAtFirst = 17,
        AirAbove = 0.6f,
        RowsToSetOut = 2.5f,
        NearSeconds = 1.4f,
        BossHeight = 3.5f,
        RowsBelowHero = 3.5f,
        RowsBelowHeroInWide = 2,
        StatusHeight = 140;

    public bool isFollowing = true;

    /// <summary>The part of the way that it makes up for, by the second.</summary>
    public float smoothSpeed = 10;

    Area? _stage;
    Ref<SceneObject> _target,
        _boss;

    /// <summary>
    /// Of a wide window's first look at a room, from 1 down to 0, and where the hero stood when it began.
    /// </summary>
    float _firstLook;
    Vector2? _from;

    /// <summary>
    /// More of the room was shown for a thumb. The pad may go in the middle of a fight, and whoever was seen must stay
    /// so.
    /// </summary>
    bool _madeWay;
    Routine? _zoom;
    float? _zoomGoal;

    /// <summary>Its height before anybody changed it.</summary>
    float? _originalHeight;

    Camera Lens => field ??= Object.Need<Camera>();

    /// <summary>What is worth seeing. Following, it shows no more around it than it must.</summary>
    public Area? Stage
    {
        get => _stage;
        set
        {
            _stage = value;
            (_firstLook, _from, _madeWay) = (1, null, false);
            if (Lens is { leastShape: > 0 } camera)
                camera.leastShape = BestShape();
        }
    }

    /// <summary>He is seen from wherever the hero begins. To be set before the room's <see cref="Stage"/>.</summary>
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

    /// <summary>Whose bar that is. He is seen below it from as far as the hero can be seen too.</summary>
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
        Object.Position = Best(target.Position);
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

    /// <summary>Also while the game is paused. It stays there until it is told to follow again.</summary>
    public Tween MoveToWorldPosition(Vector2 worldPosition, float duration)
    {
        Game.Tweens.Kill(this);
        isFollowing = false;
        Vector2 from = Object.Position;
        return Game
            .Tweens.Run(this, Math.Max(0, duration), part => Object.Position = Vector2.Lerp(from, worldPosition, part))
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

    public void RestoreZoom(float duration) => Zoom(OriginalHeight, duration);

    protected override void LateUpdate()
    {
        float part = Math.Clamp(smoothSpeed * Clock.Delta, 0, 1);
        if (_firstLook > 0)
            ComeNearer();
        if (Lens is { leastShape: > 0 } camera)
            camera.leastShape = float.Lerp(camera.leastShape, BestShape(), part);
        if (FixedWorldPosition is { } place)
            Object.Position = place;
        else if (isFollowing && _target.Now is { } target)
            Object.Position = Vector2.Lerp(Object.Position, Best(target.Position), part);
    }

    static bool IsInFight => GameManager.Instance.CurrentRoom is { HasLivingEnemies: true };

    /// <summary>As soon as the hero has set out, he and who is around him count more than the way out.</summary>
    void ComeNearer()
    {
        // Or somebody to fight would be out of sight.
        if (_target.Now is not { } target || IsInFight)
            return;
        _from ??= target.Position;
        if (_firstLook < 1 || Vector2.Distance(_from.Value, target.Position) > RowsToSetOut)
            _firstLook = Math.Max(0, _firstLook - Clock.Delta / NearSeconds);
    }

    protected override void SceneLeft() => (HasBoss, Stage) = (false, null);

    /// <summary>
    /// As near as the room allows, with its way out in sight. Above a thumb and before a boss more of it must find
    /// place.
    /// </summary>
    float BestShape()
    {
        if (Stage is not { } stage)
            return Lens.leastShape;
        float windowShape = Game.Screens.Window.Size.X / Game.Screens.Window.Size.Y;
        // In a long room that isn't his own, such as a raid's, he comes only later, and strikes as far.
        if ((HasBoss || Boss is not null) && WhenWide.IsWide(Game.Screens))
            return (HasBoss && stage.Size.Y > UsualRows ? MostRows : FewestRows) * windowShape / OriginalHeight;
        _madeWay = IsInTheWay(stage) || _madeWay && IsInFight;
        if (HasBoss || _madeWay)
            return MostColumns / OriginalHeight;
        float rows = stage.Size.Y + AirAbove,
            usualRows = stage.Size.Y + HiddenRows;
        // From the way out, below the hero's numbers, down to the corner that his blessings cover.
        if (Corner is { } corner && !WhenWide.IsWide(Game.Screens))
            usualRows = Math.Max(
                usualRows,
                rows / (1 - (corner.Most.Y - Game.Screens.Window.Least.Y + StatusHeight) / Game.Screens.Window.Size.Y)
            );
        float near =
            Math.Clamp(Math.Max(stage.Size.X + 0.3f, usualRows * windowShape), FewestColumns, UsualColumns)
            / OriginalHeight;
        if (_firstLook <= 0 || rows > MostRowsAtFirst || !WhenWide.IsWide(Game.Screens))
            return near;
        // A wide window shows a room from its way out down to the hero, as long as he hasn't set out.
        float whole = rows * windowShape / OriginalHeight;
        return float.Lerp(Math.Max(near, windowShape), whole, Ease.Soft.At(_firstLook));
    }

    /// <summary>Beside the room it hides nobody.</summary>
    bool IsInTheWay(Area stage) => Thumb is { } thumb && Lens.ToCanvas(stage.Most).X > thumb.Least.X;

    Vector2 Best(Vector2 place)
    {
        if (Stage is not { } stage)
            return place;
        View view = WhenWide.IsWide(Game.Screens) ? WideView(place, stage) : TallView(place, stage);
        if (Bar is { } bar)
            ShowBelow(bar, stage, ref view);
        return Vector2.Clamp(view.Place, view.Least, view.Most);
    }

    /// <summary>The board lies beside the room.</summary>
    View WideView(Vector2 place, Area stage)
    {
        View view = Around(place, stage, _cellsAroundInWide);
        // Below it nothing hides the room then, so that more is seen of what lies ahead.
        view.Least.Y = Math.Min(view.Least.Y + NothingBelow, view.Most.Y);
        if (HasBoss)
            (view.Least.Y, view.Most.Y) = (view.Least.Y + BelowBar, view.Most.Y + BelowBar);
        ShowAboveLowerEdge(stage, ref view);
        return view;
    }

    View TallView(Vector2 place, Area stage)
    {
        View view = Around(place, stage, _cellsAround);
        ShowAboveLowerEdge(stage, ref view);
        // Where nobody is left whom the thumb could hide, the way out isn't hidden by the numbers either.
        if (Goal is null && IsInFight)
            return view;
        float covered = Goal is { } goal ? Game.Screens.Window.Most.Y - goal.Least.Y : StatusHeight;
        view.Most.Y = Math.Max(view.Most.Y, stage.Most.Y - Lens.Seen.Y / 2 + covered / Lens.UnitsPerCell);
        return view;
    }

    View Around(Vector2 place, Area stage, Vector2 cellsAround)
    {
        Vector2 free = Vector2.Max(Vector2.Zero, (stage.Size - Lens.Seen) / 2 + cellsAround);
        return new()
        {
            Place = place,
            Least = stage.Middle - free,
            Most = stage.Middle + free,
        };
    }

    /// <summary>The player's thumb lies there, and a corner is covered.</summary>
    void ShowAboveLowerEdge(Area stage, ref View view)
    {
        if (Thumb is { } thumb && IsInTheWay(stage))
        {
            float covered = CoveredUpTo(thumb),
                roomAboveThumb = stage.Least.Y + Lens.Seen.Y / 2 - covered,
                wholeWall = stage.Most.Y - Lens.Seen.Y / 2;
            view.Least.Y = Math.Min(view.Least.Y, roomAboveThumb);
            view.Most.Y = Math.Max(view.Least.Y, Math.Min(view.Most.Y, Math.Max(roomAboveThumb, wholeWall)));
            view.Place.Y -= covered / 2;
        }
        // No altar waits beside a boss, who must be seen from afar.
        if (!HasBoss && Corner is { } corner && Lens.ToCanvas(stage.Least).X < corner.Most.X)
            view.Least.Y = Math.Min(view.Least.Y, stage.Least.Y + Lens.Seen.Y / 2 - CoveredUpTo(corner));
    }

    /// <summary>In cells, from the lower edge of the window.</summary>
    float CoveredUpTo(Area area) => (area.Most.Y - Game.Screens.Window.Least.Y) / Lens.UnitsPerCell;

    /// <summary>The bar of a boss lies on its upper edge, and he is seen as long as the hero is.</summary>
    void ShowBelow(Area bar, Area stage, ref View view)
    {
        bool isWide = WhenWide.IsWide(Game.Screens);
        float covered = (Game.Screens.Window.Most.Y - bar.Least.Y) / Lens.UnitsPerCell;
        view.Most.Y = Math.Max(view.Most.Y, stage.Most.Y - Lens.Seen.Y / 2 + covered);
        float heroAtLowerEdge =
            (_target.Now?.Position ?? view.Place).Y - (isWide ? RowsBelowHeroInWide : RowsBelowHero) + Lens.Seen.Y / 2;
        // A wide window shows too few rows to lose any below.
        if (!isWide)
            view.Place.Y += covered / 2;
        if (Boss is not { } boss)
            return;
        float wholeBoss = Math.Min(boss.Position.Y + BossHeight + covered - Lens.Seen.Y / 2, heroAtLowerEdge);
        // Before the far wall he is higher than that.
        (view.Place.Y, view.Most.Y) = (Math.Max(view.Place.Y, wholeBoss), Math.Max(view.Most.Y, wholeBoss));
    }

    /// <summary>Where the camera wants to be, and how far it may go.</summary>
    struct View
    {
        public Vector2 Place,
            Least,
            Most;
    }

    float OriginalHeight => _originalHeight ??= Lens.heightInCells;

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

    System.Collections.IEnumerator Co_Zoom(float height, float duration)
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
