using System.Numerics;
using Engine;

/// <summary>
/// Reports each press of a direction together with the moment at which it was made. It listens to keys, controllers,
/// the mouse and every finger, and misses none even if several come within one step.
/// </summary>
public sealed class MoonCollectTimestampInput : IDisposable
{
    readonly Input _input = Game.Of<Input>();
    readonly Action<MoonCollectDirection, double> _press;
    readonly Area?[] _areas = new Area?[4];

    /// <param name="press">Called with the direction and the time of the press, in wall-clock seconds.</param>
    public MoonCollectTimestampInput(Action<MoonCollectDirection, double> press)
    {
        _press = press;
        _input.KeyPressed += Press;
        _input.PointerDown += Touch;
    }

    /// <summary>
    /// Sets where on the canvas a touch counts as this direction. Where two areas overlap, the first direction wins.
    /// </summary>
    /// <param name="matrix">Leads from the area's own coordinates to those of the canvas.</param>
    public void SetArea(MoonCollectDirection direction, in Area area, in Matrix3x2 matrix) =>
        _areas[(int)direction] = area.Moved(matrix);

    public void Dispose()
    {
        _input.KeyPressed -= Press;
        _input.PointerDown -= Touch;
    }

    void Press(Key key)
    {
        if (DirectionOf(key) is { } direction)
            _press(direction, _input.Time);
    }

    void Touch(int pointer, Vector2 place)
    {
        // Some systems report a touch as a click too.
        if (pointer == InputEvent.Mouse && _input.IsTouched)
            return;
        for (int i = 0; i < _areas.Length; i++)
        {
            if (_areas[i] is not { } area || !area.Contains(place))
                continue;
            _press((MoonCollectDirection)i, _input.Time);
            return;
        }
    }

    static MoonCollectDirection? DirectionOf(Key key) =>
        key switch
        {
            Key.W or Key.Up or Key.Pad8 or Key.ControllerUp or Key.StickUp => MoonCollectDirection.Up,
            Key.D or Key.Right or Key.Pad6 or Key.ControllerRight or Key.StickRight => MoonCollectDirection.Right,
            Key.S or Key.Down or Key.Pad2 or Key.ControllerDown or Key.StickDown => MoonCollectDirection.Down,
            Key.A or Key.Left or Key.Pad4 or Key.ControllerLeft or Key.StickLeft => MoonCollectDirection.Left,
            _ => null,
        };
}
