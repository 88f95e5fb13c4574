using System.Numerics;

namespace Engine;

/// <summary>All canvases of a game: places their boxes for each picture and brings presses to the right element.</summary>
public sealed partial class Screens(Game game)
{
    /// <summary>Canvas units that a press may wander before it is a drag.</summary>
    const float DragDistance = 24;

    internal static Area Room => new(Vector2.Zero, new(CanvasFit.Width, CanvasFit.Height));

    readonly List<Canvas> _canvases = [];
    readonly Dictionary<int, Pointer> _pointers = [];

    /// <summary>What the window shows, in units of the canvas: at least all of it.</summary>
    public Area Window { get; set; } = Room;

    /// <summary>Kept free of notches and round corners, from the sides of the window.</summary>
    public Edges SafeArea { get; set; }

    /// <summary>The element pressed last; keys go to it.</summary>
    public Touchable? Selected { get; private set; }

    public event Action? SelectedChanged;

    /// <summary>From back to front.</summary>
    public IReadOnlyList<Canvas> Canvases => _canvases;

    public void Select(Touchable? element)
    {
        if (Selected == element) return;
        Selected = element;
        SelectedChanged.Tell("screen", element);
    }

    public void Layout()
    {
        Sort();
        foreach (Canvas canvas in _canvases)
            if (canvas.Object.Parent?.Get<Box>() is null) canvas.Object.Get<Box>()?.Arrange(Room);
    }

    /// <summary>Whether anything on a screen lies under that point: the world behind it must not get the press.</summary>
    public bool Covers(Vector2 point) => Under(point) is not null;

    public void Down(int number, Vector2 point)
    {
        if (!_pointers.TryGetValue(number, out Pointer? pointer)) _pointers[number] = pointer = new Pointer(number);
        // Its release went to another window, so nothing was clicked.
        if (pointer.IsDown) Cancel(pointer);
        (pointer.Position, pointer.PressedAt, pointer.Moved, pointer.PressedTime) = (point, point, Vector2.Zero, game.Clock.RealTime);
        (pointer.IsDown, pointer.IsDragging, pointer.HoldTold) = (true, false, false);
        SceneObject? under = Under(point);
        pointer.Pressed = Handler(under, element => element.TakesPresses);
        pointer.Dragged = Handler(under, element => element.TakesDrags);
        Select(pointer.Pressed);
        pointer.Pressed?.MakePointerDown(pointer);
    }

    public void Move(int number, Vector2 point)
    {
        if (!_pointers.TryGetValue(number, out Pointer? pointer) || !pointer.IsDown) return;
        pointer.Moved = point - pointer.Position;
        pointer.Position = point;
        if (pointer.Dragged is not { IsActive: true } dragged) return;
        if (!pointer.IsDragging && Vector2.Distance(point, pointer.PressedAt) >= DragDistance)
        {
            pointer.IsDragging = true;
            if (pointer.Pressed != dragged) Release(pointer);
            dragged.MakeDragBegan(pointer);
        }
        if (pointer.IsDragging) dragged.MakeDrag(pointer);
    }

    public void Up(int number, Vector2 point)
    {
        if (!_pointers.TryGetValue(number, out Pointer? pointer) || !pointer.IsDown) return;
        Move(number, point);
        pointer.IsDown = false;
        if (pointer.IsDragging && pointer.Dragged is { IsActive: true } dragged) dragged.MakeDragEnded(pointer);
        Touchable? pressed = pointer.Pressed;
        bool clicks = !pointer.HoldTold && !pointer.IsDragging && pressed is { CanBePressed: true } && Handler(Under(point), element => element.TakesPresses) == pressed;
        Release(pointer);
        if (clicks) pressed?.MakeClick(pointer);
    }

    /// <summary>The system took the pointer away, so its press counts for nothing.</summary>
    public void Lose(int number)
    {
        if (_pointers.TryGetValue(number, out Pointer? pointer) && pointer.IsDown) Cancel(pointer);
    }

    /// <summary>The wheel moves the nearest list under the mouse.</summary>
    public void Scroll(Vector2 point, Vector2 notches) =>
        (Handler(Under(point), static element => element is ScrollView) as ScrollView)?.Wheel(notches);

    /// <summary>Fires long presses.</summary>
    internal void Step()
    {
        foreach (Pointer pointer in _pointers.Values)
            if (pointer is { IsDown: true, HoldTold: false, IsDragging: false, Pressed: { CanBePressed: true, HoldSeconds: > 0 } pressed }
                && game.Clock.IsRealOver(pointer.PressedTime + pressed.HoldSeconds) && pressed.Object.Get<Box>()?.Contains(pointer.Position) != false)
            {
                pointer.HoldTold = true;
                pressed.MakeHold(pointer);
            }
    }

    internal void Add(Canvas canvas)
    {
        _canvases.Add(canvas);
        Sort();
    }

    internal void Remove(Canvas canvas) => _canvases.Remove(canvas);

    /// <summary>An order may change at any time, and so may the tree, which decides between equal ones. Mostly nothing moves.</summary>
    void Sort()
    {
        for (int i = 1; i < _canvases.Count; i++)
            for (int place = i; place > 0 && IsBehind(_canvases[place], _canvases[place - 1]); place--)
                (_canvases[place], _canvases[place - 1]) = (_canvases[place - 1], _canvases[place]);
    }

    static bool IsBehind(Canvas canvas, Canvas other) => canvas.order != other.order ? canvas.order < other.order : canvas.Object.IsBefore(other.Object);

    /// <summary>A group around a canvas counts for it as well.</summary>
    static bool IsLetThrough(SceneObject canvas)
    {
        for (SceneObject? at = canvas.Parent; at is not null; at = at.Parent)
            if (at.Get<Group>() is { IsActive: true } group)
            {
                if (group.letsThrough) return true;
                if (group.ignoresParents) return false;
            }
        return false;
    }

    /// <summary>The frontmost element that catches presses there: also where something dragged is dropped.</summary>
    public SceneObject? Under(Vector2 point)
    {
        for (int i = _canvases.Count - 1; i >= 0; i--)
            if (Topmost(_canvases[i].Object, point, _canvases[i], IsLetThrough(_canvases[i].Object)) is { } found) return found;
        return null;
    }

    static SceneObject? Topmost(SceneObject at, Vector2 point, Canvas canvas, bool isLetThrough)
    {
        if (!at.IsActive || at.Get<Canvas>() is { IsActive: true } other && other != canvas) return null;
        if (at.Get<Group>() is { IsActive: true } group) isLetThrough = group.letsThrough || isLetThrough && !group.ignoresParents;
        Box? box = at.Get<Box>();
        if (at.Get<Mask>() is { IsActive: true } && box?.Contains(point) == false) return null;
        for (int i = at.Children.Count - 1; i >= 0; i--)
            if (Topmost(at.Children[i], point, canvas, isLetThrough) is { } found) return found;
        return !isLetThrough && box is not null && Catches(at) && box.Contains(point) ? at : null;
    }

    static bool Catches(SceneObject at) => at.Get<ICatching>() is { CatchesPresses: true } || at.Get<Touchable>() is { IsActive: true };

    static Touchable? Handler(SceneObject? at, Predicate<Touchable> takes)
    {
        for (; at is not null; at = at.Parent)
            foreach (Component component in at.Components)
                if (component is Touchable { IsActive: true } element && takes(element)) return element.CanBePressed ? element : null;
        return null;
    }

    static void Cancel(Pointer pointer)
    {
        pointer.IsDown = false;
        if (pointer.IsDragging && pointer.Dragged is { IsActive: true } dragged) dragged.MakeDragEnded(pointer);
        Release(pointer);
    }

    static void Release(Pointer pointer)
    {
        Touchable? pressed = pointer.Pressed;
        pointer.Pressed = null;
        if (pressed is { IsAlive: true, IsHeldDown: true }) pressed.MakePointerUp(pointer);
    }
}
