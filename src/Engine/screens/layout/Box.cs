using System.Numerics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>Anything on a box that knows how much room it would like: a text, a picture, a layout.</summary>
public interface IContent
{
    /// <summary>The size that it would like to have if it may be this wide at most.</summary>
    Vector2 Preferred(float mostWidth);
}

/// <summary>
/// The place of an object on a canvas. Along each axis it is held by the sides that <see cref="fill"/> names, by both
/// sides (then it stretches), or else by <see cref="at"/>. All boxes are placed anew for each picture, so a change
/// needs no call.
/// </summary>
public sealed class Box : Component
{
    public Spot at = Spot.Center;
    public Edges fill = Edges.Free;
    public Vector2 size;

    /// <summary>
    /// The point of the box that lies on its spot, and that it turns and grows around. Left out, the one of `at`.
    /// </summary>
    public Vector2? pivot;

    /// <summary>Takes the size of its content along these axes.</summary>
    public bool fitWidth,
        fitHeight;

    /// <summary>
    /// For a box that fits its content, and the thumb of a scroll bar: never narrower or lower than this; 0 = no limit.
    /// </summary>
    public Vector2 least;

    /// <summary>The layout of the parent neither places it nor keeps room for it.</summary>
    public bool ignoresLayout;

    /// <summary>How far outlines, shadows and letters may lie beyond their box.</summary>
    const float Overhang = 64;

    // What the layout of the parent has given it.
    Area? _given;

    // How far it reached in the newest layout, together with all below it; null when no mask could hide it.
    Area? _reach;

    // A content that couldn't tell its size. It isn't asked again.
    IContent? _failed;

    // What lies beside it on its object. Looked for when the parts there have changed, since each picture needs them.
    IContent? _content;
    Fitter? _fitter;
    Canvas? _canvas;
    Mask? _mask;
    Layout? _layout;
    int _partsEdition = -1;

    /// <summary>How far an animation moves the box away from the place that the layout gives it.</summary>
    public Vector2 Shift { get; set; }

    public Vector2 Size { get; private set; }
    public Vector2 Pivot => pivot ?? at.Anchor;

    /// <summary>Around its own pivot.</summary>
    public Area Area => new(-Pivot * Size, Size);

    /// <summary>On the canvas; right for boxes that are not turned.</summary>
    public Area AreaOnCanvas => Area.Moved(Object.ToWorld);

    public bool Contains(Vector2 canvasPoint) =>
        Matrix3x2.Invert(Object.ToWorld, out Matrix3x2 back) && Area.Contains(Vector2.Transform(canvasPoint, back));

    /// <summary>What its content would like, at least <see cref="least"/>.</summary>
    public Vector2 Preferred(float mostWidth)
    {
        if (!fitWidth && !fitHeight)
            return size;
        Vector2 wish = WishOfContent(
            fitWidth ? mostWidth
            : size.X > 0 ? Math.Min(size.X, mostWidth)
            : mostWidth
        ) ?? size;
        return Vector2.Max(least, new(fitWidth ? wish.X : size.X, fitHeight ? wish.Y : size.Y));
    }

    /// <summary>
    /// Places the whole screen at once, for whoever needs a size before the next picture, or before it is switched on.
    /// </summary>
    public void LayoutNow()
    {
        Box top = this;
        while (top.Object.Parent?.Get<Box>() is { } above)
            top = above;
        top.Arrange(Game.Screens.Room, null, this);
    }

    /// <summary>
    /// Neither the box nor anything below it reaches into the mask above, so there is nothing to draw.
    /// </summary>
    internal bool IsOutOfSight { get; private set; }

    /// <summary>
    /// Called by the layout of the parent. The area counts until another one is given; null lets the box place itself.
    /// </summary>
    internal void Give(Area? area) => _given = area;

    /// <param name="room">The parent's area around the parent's pivot.</param>
    /// <param name="seen">
    /// The part of the room that masks leave visible. What lies outside of it keeps its old layout.
    /// </param>
    /// <param name="wanted">A box that must get its place, even if it can't be seen.</param>
    internal void Arrange(in Area room, in Area? seen = null, Box? wanted = null)
    {
        LookAround();
        Vector2 before = Size;
        Place(room);
        Area? window = _canvas is { IsActive: true } ? null : Inside(seen);
        IsOutOfSight = window is { } hole && _reach is { } known && Size == before && !hole.Touches(known);
        if (IsOutOfSight && !IsWantedIn(Object, wanted))
            return;
        if (_mask is { IsActive: true })
            window = window is { } around ? Area.Cut(around) : Area;
        Area reach = ArrangeChildren(window, wanted);
        // Only asked for where a mask may hide the box.
        _reach = window is null ? null : reach;
    }

    /// <summary>Gives the box its own place and size.</summary>
    void Place(in Area room)
    {
        if (_given is { } given && !ignoresLayout)
        {
            Size = given.Size;
            Object.LocalPosition = given.Least + Pivot * Size + Shift;
            return;
        }
        if (
            _fitter is { IsOn: true } fitter
            && Matrix3x2.Invert(Object.Parent?.ToWorld ?? Matrix3x2.Identity, out Matrix3x2 back)
        )
            fill = fitter.Fill(room, back);
        Vector2 wish = fitWidth || fitHeight ? Preferred(MostWidth(room)) : size;
        (float x, float width) = Along(0, room, wish);
        (float y, float height) = Along(1, room, wish);
        Size = new(width, height);
        Object.LocalPosition = new Vector2(x, y) + Shift;
    }

    /// <summary>How far it reaches together with all that is seen below it.</summary>
    Area ArrangeChildren(in Area? window, Box? wanted)
    {
        Area own = Area,
            reach = new(own.Least - new Vector2(Overhang), own.Size + new Vector2(2 * Overhang));
        bool isMask = _mask is { IsActive: true };
        Layout? layout = _layout is { IsOn: true } ? _layout : null;
        layout?.Place(own);
        List<SceneObject> children = Object.ChildList;
        for (int i = 0; i < children.Count; i++)
        {
            SceneObject thing = children[i];
            if (!thing.IsOn && !IsWantedIn(thing, wanted) || thing.Box is not { } child)
                continue;
            if (layout is null)
                child.Give(null);
            child.Arrange(own, window, wanted);
            if (!isMask && child._reach is { } more)
                reach = reach.With(more.Moved(thing.ToParent));
        }
        return reach;
    }

    static bool IsWantedIn(SceneObject thing, Box? wanted) => wanted is not null && wanted.Object.IsIn(thing);

    void LookAround()
    {
        if (_partsEdition == Object.PartsEdition)
            return;
        _partsEdition = Object.PartsEdition;
        _fitter = Object.Get<Fitter>();
        _canvas = Object.Get<Canvas>();
        _mask = Object.Get<Mask>();
        _layout = Object.Get<Layout>();
        _content = Object.Get<IContent>();
    }

    Vector2? WishOfContent(float mostWidth)
    {
        LookAround();
        if (_content is not { } content || content == _failed)
            return null;
        try
        {
            return content.Preferred(mostWidth);
        }
        catch (Exception problem)
        {
            // Asked no more, since the next picture would fail as well.
            _failed = content;
            Log.Error($"[{content.GetType().Name}] the size of {Object} is unknown", problem);
            return null;
        }
    }

    /// <summary>
    /// The part that masks leave visible, in the coordinates of this box; null while the box is turned or has no size.
    /// </summary>
    Area? Inside(in Area? seen) =>
        seen is { } window && Object.LocalAngle == 0 && Matrix3x2.Invert(Object.ToParent, out Matrix3x2 back)
            ? window.Moved(back)
            : null;

    /// <summary>How wide its content may be.</summary>
    float MostWidth(in Area room)
    {
        bool isStretched = !float.IsNaN(fill.Left) && !float.IsNaN(fill.Right);
        return isStretched || fitWidth ? room.Size.X - fill.LeftOr0 - fill.RightOr0 : size.X;
    }

    /// <summary>Where the pivot lies on one axis, and the length there.</summary>
    /// <param name="axis">0 from left to right, 1 upwards.</param>
    [MethodImpl(MethodImplOptions.AggressiveInlining)] // Else each box would look up its axis a dozen times a picture.
    (float Place, float Length) Along(int axis, in Area room, Vector2 wish)
    {
        float near = axis == 0 ? fill.Left : fill.Bottom,
            far = axis == 0 ? fill.Right : fill.Top;
        float start = room.Least[axis],
            all = room.Size[axis],
            pivot = Pivot[axis],
            length = wish[axis];
        bool holdsNear = !float.IsNaN(near),
            holdsFar = !float.IsNaN(far);
        if (holdsNear && holdsFar)
            length = Math.Max(0, all - near - far);
        if (holdsNear)
            return (start + near + pivot * length, length);
        if (holdsFar)
            return (start + all - far - (1 - pivot) * length, length);
        return (start + at.Anchor[axis] * all + at.Offset[axis], length);
    }
}
