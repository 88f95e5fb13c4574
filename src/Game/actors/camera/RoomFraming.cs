using System.Numerics;
using Engine;

/// <summary>
/// Decides how near the camera comes in a room and where it stands, so that all that matters is seen and isn't covered
/// by anything on the screen.
/// </summary>
sealed class RoomFraming(CameraController eye, Camera lens)
{
    /// <summary>In cells: how far beyond the room's edges it may show, in a tall window and in a wide one.</summary>
    static readonly Vector2 _cellsAround = new(0.2f, 1.9f),
        _cellsAroundInWide = new(0.2f, 1.3f);

    /// <summary>How many cells the window shows across: in the smallest rooms, at most, and beside a room.</summary>
    const float FewestColumns = 9.4f,
        MostColumns = 11.25f,
        ColumnsBeside = 0.3f;

    /// <summary>
    /// How many rows a wide window shows before a boss: in a low room, up to that height, and in others.
    /// </summary>
    const float RowsInLowRoom = 16,
        LowRoomHeight = 15.5f,
        RowsInHighRoom = 19;

    /// <summary>What a square window leaves free on each side of the canvas, or a little less.</summary>
    const float RoomInSquare = 400;

    /// <summary>How many rows may stay hidden of a room that needn't be seen at once.</summary>
    const float HiddenRows = 2.8f;

    /// <summary>
    /// A wide window first shows a whole room, unless that is too high, with some air over the way out. If there is
    /// nobody to fight, it comes nearer, within so many seconds, when the hero has gone so many rows.
    /// </summary>
    const float MostRowsAtFirst = 17,
        AirAbove = 0.6f,
        RowsToSetOut = 2.5f,
        NearSeconds = 1.4f;

    /// <summary>In rows: how much less is seen below the room in a wide window, and less again with a boss.</summary>
    const float NothingBelow = 1,
        BelowBar = 0.3f;

    /// <summary>In rows: a boss, and what is always seen below the hero when the camera looks up at one.</summary>
    const float BossHeight = 3.5f,
        RowsBelowHero = 3.5f,
        RowsBelowHeroInWide = 2;

    /// <summary>The height of the hero's numbers along the upper edge, on the canvas.</summary>
    const float StatusHeight = 140;

    /// <summary>How quickly the view makes way for a goal, in canvas units per second.</summary>
    const float GoalSpeed = 90;

    /// <summary>
    /// For how much of what covers the upper edge of the window the view has made way yet, on the canvas.
    /// </summary>
    float _covered = StatusHeight;

    /// <summary>
    /// How much is left of a wide window's first look at a room: 1 at its beginning, nothing from 0 on. And where the
    /// hero stood then.
    /// </summary>
    float _firstLook;
    Vector2? _from;

    /// <summary>There was a fight, so the player knows the room as he has seen it then.</summary>
    bool _hasFought;

    /// <summary>
    /// More of the room is shown since a thumb hides a part of it. That lasts to the end of a fight even if the pad
    /// goes, so that no foe gets out of sight.
    /// </summary>
    bool _madeWay;

    Game Game => eye.Game;
    bool IsBroad => IsBroadIn(Game.Screens);
    static bool IsInFight => GameManager.Instance.CurrentRoom is { HasLivingEnemies: true };

    /// <summary>Whether the window shows fewer rows than a tall one, and something beside the room.</summary>
    public static bool IsBroadIn(Screens screens) => WhenWide.IsWide(screens, RoomInSquare);

    /// <summary>Begins anew for another room.</summary>
    public void Begin()
    {
        _firstLook = 1;
        _from = null;
        _hasFought = _madeWay = false;
        MakeWay();
    }

    /// <summary>
    /// Comes nearer once the hero has set out, since he and those around him then matter more than the way out.
    /// </summary>
    public void ComeNearer()
    {
        // In a fight the view stays, or a foe could get out of sight. Afterwards the player clicks on what is left, and
        // it mustn't move away under the mouse.
        _hasFought |= IsInFight;
        if (_firstLook <= 0 || eye.Target is not { } target || _hasFought)
            return;
        _from ??= target.Position;
        if (_firstLook < 1 || Vector2.Distance(_from.Value, target.Position) > RowsToSetOut)
            _firstLook -= eye.Clock.Delta / NearSeconds;
    }

    /// <summary>Shows more of the room as soon as a thumb hides a part of it.</summary>
    public void MakeWay() =>
        _madeWay = eye is { Stage: { } stage, Thumb: { } thumb } && Hides(thumb, stage) || _madeWay && IsInFight;

    /// <summary>
    /// Makes way for the hero's goal, but slowly: a goal often comes with the end of a fight, just when the player
    /// clicks on what is left.
    /// </summary>
    public void MakeWayForGoal()
    {
        float covered = eye.Goal is { } goal ? Game.Screens.Window.Most.Y - goal.Least.Y : StatusHeight,
            most = GoalSpeed * eye.Clock.Delta;
        _covered += Math.Clamp(covered - _covered, -most, most);
    }

    /// <summary>
    /// The least width of the view, divided by its height: as near as the room allows, with its way out in sight. More
    /// of the room is shown above a thumb and before a boss.
    /// </summary>
    public float BestShape() => eye.Stage is { } stage ? ColumnsToShow(stage) / eye.OriginalHeight : lens.leastShape;

    /// <summary>Where the camera stands best when it follows somebody to that place.</summary>
    public Vector2 BestPlace(Vector2 place)
    {
        if (eye.Stage is not { } stage)
            return place;
        View view = IsBroad ? BroadView(place, stage) : TallView(place, stage);
        if (eye.Bar is { } bar)
            ShowBelow(bar, stage, place, ref view);
        return Vector2.Clamp(view.Place, view.Least, view.Most);
    }

    /// <summary>How many cells the window shows across.</summary>
    float ColumnsToShow(Area stage)
    {
        bool isWide = IsBroad;
        float windowShape = Game.Screens.Window.Size.X / Game.Screens.Window.Size.Y;
        if (isWide && eye.HasBoss)
            return (stage.Size.Y > LowRoomHeight ? RowsInHighRoom : RowsInLowRoom) * windowShape;
        // In a room that isn't a boss room, such as a raid's, the boss comes later, and strikes just as far.
        if (isWide && eye.Boss is not null)
            return RowsInLowRoom * windowShape;
        if (eye.HasBoss)
            return MostColumns;

        float near = _madeWay
            ? MostColumns
            : Math.Clamp(
                Math.Max(stage.Size.X + ColumnsBeside, RowsToShow(stage, isWide) * windowShape),
                FewestColumns,
                MostColumns
            );
        float rows = stage.Size.Y + AirAbove;
        if (!isWide || _firstLook <= 0 || rows > MostRowsAtFirst)
            return near;
        // A wide window shows a room from its way out down to the hero, as long as he hasn't set out.
        return float.Lerp(
            Math.Max(near, eye.OriginalHeight * windowShape),
            rows * windowShape,
            Ease.Soft.At(_firstLook)
        );
    }

    /// <summary>
    /// How many rows must be seen. Others may stay hidden, but not behind what lies on a tall window.
    /// </summary>
    float RowsToShow(Area stage, bool isWide)
    {
        float rows = stage.Size.Y + HiddenRows;
        if (isWide || eye.Corner is not { } corner)
            return rows;
        // From the way out, below the hero's numbers, down to the corner that his blessings cover.
        Area window = Game.Screens.Window;
        float coveredPart = (corner.Most.Y - window.Least.Y + StatusHeight) / window.Size.Y;
        return Math.Max(rows, (stage.Size.Y + AirAbove) / (1 - coveredPart));
    }

    /// <summary>Whether the thumb hides a part of the room.</summary>
    bool Hides(Area thumb, Area stage) => lens.ToCanvas(stage.Most).X > thumb.Least.X;

    /// <summary>The view in a wide or square window, where the board lies beside the room.</summary>
    View BroadView(Vector2 place, Area stage)
    {
        View view = Around(place, stage, _cellsAroundInWide);
        // Nothing lies below the room then, so it is drawn lower, and more is seen of what lies ahead.
        view.Least.Y = Math.Min(view.Least.Y + NothingBelow, view.Most.Y);
        if (eye.HasBoss)
        {
            view.Least.Y += BelowBar;
            view.Most.Y += BelowBar;
        }
        ShowAboveLowerEdge(stage, ref view);
        // Only a wide window has the hero's numbers beside the room as well.
        if (!WhenWide.IsWide(Game.Screens))
            ShowBelowNumbers(stage, ref view);
        return view;
    }

    View TallView(Vector2 place, Area stage)
    {
        View view = Around(place, stage, _cellsAround);
        ShowAboveLowerEdge(stage, ref view);
        ShowBelowNumbers(stage, ref view);
        return view;
    }

    /// <summary>When no foe is left whom this could hide, the way out is shown below the hero's numbers.</summary>
    void ShowBelowNumbers(Area stage, ref View view)
    {
        if (eye.Goal is null && IsInFight)
            return;
        view.Most.Y = Math.Max(view.Most.Y, stage.Most.Y - lens.Seen.Y / 2 + _covered / lens.UnitsPerCell);
    }

    View Around(Vector2 place, Area stage, Vector2 cellsAround)
    {
        Vector2 free = Vector2.Max(Vector2.Zero, (stage.Size - lens.Seen) / 2 + cellsAround);
        return new()
        {
            Place = place,
            Least = stage.Middle - free,
            Most = stage.Middle + free,
        };
    }

    /// <summary>Keeps the room above the player's thumb, and above the corner that his blessings cover.</summary>
    void ShowAboveLowerEdge(Area stage, ref View view)
    {
        if (eye.Thumb is { } thumb && Hides(thumb, stage))
        {
            float covered = CoveredUpTo(thumb),
                roomAboveThumb = stage.Least.Y + lens.Seen.Y / 2 - covered,
                wholeWall = stage.Most.Y - lens.Seen.Y / 2;
            view.Least.Y = Math.Min(view.Least.Y, roomAboveThumb);
            view.Most.Y = Math.Min(view.Most.Y, Math.Max(roomAboveThumb, wholeWall));
            view.Place.Y -= covered / 2;
        }
        // No altar waits beside a boss, who must be seen from afar. In a square window only the wall is covered.
        if (!eye.HasBoss && eye.Corner is { } corner && lens.ToCanvas(stage.Least + Vector2.One).X < corner.Most.X)
            view.Least.Y = Math.Min(view.Least.Y, stage.Least.Y + lens.Seen.Y / 2 - CoveredUpTo(corner));
    }

    /// <summary>In cells, from the lower edge of the window.</summary>
    float CoveredUpTo(Area area) => (area.Most.Y - Game.Screens.Window.Least.Y) / lens.UnitsPerCell;

    /// <summary>The bar of a boss lies on its upper edge, and he is seen as long as the hero is.</summary>
    void ShowBelow(Area bar, Area stage, Vector2 hero, ref View view)
    {
        bool isWide = IsBroad;
        float covered = (Game.Screens.Window.Most.Y - bar.Least.Y) / lens.UnitsPerCell;
        view.Most.Y = Math.Max(view.Most.Y, stage.Most.Y - lens.Seen.Y / 2 + covered);
        float heroAtLowerEdge = hero.Y - (isWide ? RowsBelowHeroInWide : RowsBelowHero) + lens.Seen.Y / 2;
        // A wide window shows too few rows to lose any below.
        if (!isWide)
            view.Place.Y += covered / 2;
        if (eye.Boss is not { } boss)
            return;
        float wholeBoss = Math.Min(boss.Position.Y + BossHeight + covered - lens.Seen.Y / 2, heroAtLowerEdge);
        // A boss at the far wall may need a higher view than the room allows.
        view.Place.Y = Math.Max(view.Place.Y, wholeBoss);
        view.Most.Y = Math.Max(view.Most.Y, wholeBoss);
    }

    /// <summary>Where the camera wants to be, and how far it may go.</summary>
    struct View
    {
        public Vector2 Place,
            Least,
            Most;
    }
}
