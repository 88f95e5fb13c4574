using System.Numerics;

namespace Engine;

/// <summary>
/// All canvases of a game: places their boxes for each picture and brings presses to the right element.
/// </summary>
public sealed partial class Screens(Game game)
{
    readonly List<Canvas> _canvases = [];
    readonly Dictionary<int, Pointer> _pointers = [];

    /// <summary>What the window shows, in units of the canvas: at least all of it.</summary>
    public Area Window { get; set; } = new(Vector2.Zero, new(CanvasFit.Width, CanvasFit.Height));

    /// <summary>
    /// The area in which screens are laid out. In a wide window that is the canvas; in a narrow one it has the width of
    /// the canvas and the height of the window.
    /// </summary>
    internal Area Room =>
        WhenWide.IsWide(this)
            ? new(Vector2.Zero, new(CanvasFit.Width, CanvasFit.Height))
            : new(new(0, Window.Least.Y), new(CanvasFit.Width, Window.Size.Y));

    /// <summary>How far notches and round corners reach into the window from each side.</summary>
    public Edges SafeArea { get; set; }

    /// <summary>The element pressed last; keys go to it.</summary>
    public Touchable? Selected { get; private set; }

    public event Action? SelectedChanged;

    /// <summary>A button was pressed that doesn't listen yet.</summary>
    public event Action<Button>? CameTooEarly;

    /// <summary>From back to front.</summary>
    public IReadOnlyList<Canvas> Canvases => _canvases;

    /// <summary>A finger or the mouse is down, wherever that is.</summary>
    public bool IsPressed
    {
        get
        {
            foreach (Pointer pointer in _pointers.Values)
                if (pointer.IsDown)
                    return true;
            return false;
        }
    }

    internal double EventTime => Game.Find<Input>()?.Time ?? game.Clock.RealTime;

    public void Select(Touchable? element)
    {
        if (Selected == element)
            return;
        Selected = element;
        SelectedChanged.Tell("screen", element);
    }

    public void Layout()
    {
        Sort();
        foreach (Canvas canvas in _canvases)
            if (canvas.Object.Parent!.Get<Box>() is null) // Only the root of the tree is active without a parent.
                canvas.Box.Arrange(Room);
        // A thing dragged out of a list has its own canvas, and stays seen when its cell is scrolled out of sight.
        foreach (Canvas canvas in _canvases)
            if (IsOutOfSight(canvas.Object.Parent))
                canvas.Box.LayoutNow();
    }

    /// <summary>
    /// The frontmost element that catches presses at this point, on which something dragged would be dropped.
    /// </summary>
    public SceneObject? Under(Vector2 point)
    {
        for (int i = _canvases.Count - 1; i >= 0; i--)
            if (
                Topmost(_canvases[i].Object, point, _canvases[i], IsLetThrough(_canvases[i].Object)) is { } found
                && (!IsHidden(_canvases[i].Object) || found.GetInParents<Touchable>() is { WorksHidden: true })
            )
                return found;
        return null;
    }

    /// <summary>
    /// Whether anything on a screen lies under that point: the world behind it must not get the press.
    /// </summary>
    public bool Covers(Vector2 point) => Under(point) is not null;

    /// <summary>Whether a click at that point would press a button.</summary>
    public bool HasButtonAt(Vector2 point) => Touchable.Pressed(Under(point)) is Button;

    public void Down(int number, Vector2 point)
    {
        if (!_pointers.TryGetValue(number, out Pointer? pointer))
            _pointers[number] = pointer = new Pointer(this, number);
        pointer.Down(point, Under(point), game.Clock.RealTime);
    }

    public void Move(int number, Vector2 point)
    {
        if (_pointers.TryGetValue(number, out Pointer? pointer))
            pointer.Move(point);
    }

    public void Up(int number, Vector2 point)
    {
        if (_pointers.TryGetValue(number, out Pointer? pointer))
            pointer.Up(point);
    }

    /// <summary>The system took the pointer away, so its press counts for nothing.</summary>
    public void Lose(int number)
    {
        if (_pointers.TryGetValue(number, out Pointer? pointer))
            pointer.Lose();
    }

    /// <summary>The wheel is for the nearest element under the mouse that can use it.</summary>
    public void Scroll(Vector2 point, Vector2 notches) => Touchable.Scroll(Under(point), notches);

    /// <summary>Whether a pointer presses or drags this object, or anything below it.</summary>
    public bool IsHeld(SceneObject thing)
    {
        foreach (Pointer pointer in _pointers.Values)
            if (pointer.Holds(thing))
                return true;
        return false;
    }

    /// <summary>The finger that drags this element.</summary>
    public Pointer? PointerOn(Touchable dragged)
    {
        foreach (Pointer pointer in _pointers.Values)
            if (pointer.Drags(dragged))
                return pointer;
        return null;
    }

    internal void TellTooEarly(Button pressed) => CameTooEarly?.Invoke(pressed);

    internal void LetGo(Touchable element)
    {
        foreach (Pointer pointer in _pointers.Values)
            pointer.LetGo(element);
    }

    internal void Step()
    {
        foreach (Pointer pointer in _pointers.Values)
            pointer.Step(game.Clock);
    }

    internal void Add(Canvas canvas)
    {
        _canvases.Add(canvas);
        Sort();
    }

    internal void Remove(Canvas canvas) => _canvases.Remove(canvas);

    /// <summary>
    /// An order may change at any time, and so may the tree, which decides between equal ones. Mostly nothing moves.
    /// </summary>
    void Sort()
    {
        for (int i = 1; i < _canvases.Count; i++)
        for (int place = i; place > 0 && IsBehind(_canvases[place], _canvases[place - 1]); place--)
            (_canvases[place], _canvases[place - 1]) = (_canvases[place - 1], _canvases[place]);
    }

    static bool IsBehind(Canvas canvas, Canvas other) =>
        canvas.order != other.order ? canvas.order < other.order : canvas.Object.IsBefore(other.Object);

    static bool IsOutOfSight(SceneObject? at)
    {
        for (; at is not null; at = at.Parent)
            if (at.Get<Box>() is { IsOutOfSight: true })
                return true;
        return false;
    }

    static bool IsHidden(SceneObject canvas)
    {
        for (SceneObject? at = canvas; at is not null; at = at.Parent)
            if (at.Get<Canvas>() is { isHidden: true })
                return true;
        return false;
    }

    /// <summary>Whether a group around the canvas lets presses through to what lies behind it.</summary>
    static bool IsLetThrough(SceneObject canvas)
    {
        for (SceneObject? at = canvas.Parent; at is not null; at = at.Parent)
            if (at.Get<Group>() is { IsActive: true } group)
            {
                if (group.letsThrough)
                    return true;
                if (group.ignoresParents)
                    return false;
            }
        return false;
    }

    /// <summary>
    /// The frontmost object of a canvas that catches a press at this point: children lie in front of their parents, and
    /// later ones in front of earlier ones.
    /// </summary>
    /// <param name="isLetThrough">A group above lets presses fall through to what lies behind.</param>
    static SceneObject? Topmost(SceneObject at, Vector2 point, Canvas canvas, bool isLetThrough)
    {
        if (!at.IsActive)
            return null;
        if (at.Get<Canvas>() is { IsActive: true } other && other != canvas)
            return null;
        if (at.Get<Group>() is { IsActive: true } group)
            isLetThrough = group.letsThrough || (isLetThrough && !group.ignoresParents);
        Box? box = at.Get<Box>();
        if (at.Get<Mask>() is { IsActive: true } && !at.Need<Box>().Contains(point))
            return null;
        for (int i = at.Children.Count - 1; i >= 0; i--)
            if (Topmost(at.Children[i], point, canvas, isLetThrough) is { } found)
                return found;
        return !isLetThrough && box is not null && Catches(at) && box.Contains(point) ? at : null;
    }

    static bool Catches(SceneObject at) =>
        at.Get<ICatching>() is { CatchesPresses: true } || at.Get<Touchable>() is { IsActive: true };
}
