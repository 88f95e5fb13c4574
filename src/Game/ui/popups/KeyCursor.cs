using System.Numerics;
using Engine;

/// <summary>Leads through a screen without a pointer: keys or a game pad move it from one element to the next, and press what lies under it. On a slider they move the knob.</summary>
public sealed class KeyCursor : Component
{
    const float FirstPauseSeconds = 0.4f, PauseSeconds = 0.12f, Margin = 14, LeastWay = 20, AsideCosts = 3;
    const int SliderSteps = 10;

    public required Box frame;

    readonly List<Touchable> _elements = [];
    (InputAction Action, Vector2 Way)[] _ways = [];
    Touchable? _at;
    double _nextMove;

    /// <summary>False when nothing lies under it, and the screen's main button is meant.</summary>
    public bool Press()
    {
        if (_at is not { CanBePressed: true }) return false;
        (_at as Button)?.Press();
        (_at as Toggle)?.Press();
        return true;
    }

    protected override void Created()
    {
        Input input = Game.Of<Input>();
        _ways =
        [
            (input.Add(this, "cursor up", Key.Up, Key.W, Key.ControllerUp, Key.StickUp), new(0, 1)), (input.Add(this, "cursor down", Key.Down, Key.S, Key.ControllerDown, Key.StickDown), new(0, -1)),
            (input.Add(this, "cursor left", Key.Left, Key.A, Key.ControllerLeft, Key.StickLeft), new(-1, 0)), (input.Add(this, "cursor right", Key.Right, Key.D, Key.ControllerRight, Key.StickRight), new(1, 0)),
        ];
    }

    protected override void Enabled()
    {
        Game.Of<Input>().PointerDown += Leave;
        Point(null);
    }

    protected override void Disabled() => Game.Of<Input>().PointerDown -= Leave;

    protected override void Update()
    {
        // Another popup lies in front.
        if (Object.GetInParents<PopupUI>() is not { canvasGroup.isLocked: false }) return;
        foreach ((InputAction action, Vector2 way) in _ways)
        {
            if (!action.WasPressed && !(action.IsHeld && Clock.IsRealOver(_nextMove))) continue;
            _nextMove = Clock.RealTime + (action.WasPressed ? FirstPauseSeconds : PauseSeconds);
            Move(way);
            return;
        }
    }

    protected override void LateUpdate()
    {
        if (_at is not { IsActive: true } || _at.Object.Get<Box>() is not { } box || Object.Get<Box>() is not { } own)
        {
            if (frame.Object.IsOn) Point(null);
            return;
        }
        frame.size = box.AreaOnCanvas.Size + new Vector2(2 * Margin);
        frame.Shift = box.AreaOnCanvas.Middle - own.AreaOnCanvas.Middle;
    }

    void Leave(int pointer, Vector2 place) => Point(null);

    void Point(Touchable? next)
    {
        _at = next;
        frame.Object.IsOn = next is not null;
    }

    void Move(Vector2 way)
    {
        if (_at is Slider { CanBePressed: true } slider && way.X != 0)
        {
            slider.Set(slider.value + way.X * (slider.most - slider.least) / SliderSteps);
            return;
        }
        _elements.Clear();
        Object.GetInParents<PopupUI>()?.Object.GetAllInChildren(_elements);
        _elements.RemoveAll(static element => element is not (Button or Toggle or Slider) || !element.CanBePressed);
        Point(_at is { IsActive: true } ? _elements.Where(element => WayTo(element, way) < float.PositiveInfinity).MinBy(element => WayTo(element, way)) ?? _at : _elements.FirstOrDefault());
    }

    /// <summary>What lies straight ahead is nearer than what lies aside. Infinite for what lies elsewhere.</summary>
    float WayTo(Touchable element, Vector2 way)
    {
        if (element == _at || _at?.Object.Get<Box>() is not { } here || element.Object.Get<Box>() is not { } there) return float.PositiveInfinity;
        (Area from, Area to) = (here.AreaOnCanvas, there.AreaOnCanvas);
        float ahead = Vector2.Dot(to.Middle - from.Middle, way);
        Vector2 gap = Vector2.Max(Vector2.Zero, Vector2.Max(to.Least - from.Most, from.Least - to.Most));
        return ahead < LeastWay ? float.PositiveInfinity : ahead + AsideCosts * (way.X != 0 ? gap.Y : gap.X);
    }
}
