using System.Numerics;

namespace Engine;

/// <summary>
/// Keeps what the devices report until the step into which it falls, in its order. So the same presses give the same
/// game at any number of pictures a second.
/// </summary>
public sealed class Input
{
    // A stick counts as pushed from the first on and until it falls below the second, or a thumb that trembles between
    // would press again and again.
    const float StickOn = 0.5f,
        StickOff = 0.35f;

    readonly Queue<InputEvent> _waiting = [];
    readonly List<InputAction> _actions = [];
    readonly HashSet<Key> _down = [];

    // All pointers that are down, with their places; those that were pressed in this step; and those whose press fell
    // on the world and not on a screen.
    readonly Dictionary<int, Vector2> _pressed = [];
    readonly HashSet<int> _touchedNow = [],
        _inWorld = [];
    ITextField? _field;

    // The direction in which the stick is pushed now, or None.
    Key _stick;
    Action<Key>? _keyListener;

    // The input method is putting a letter together, so keys belong to it.
    bool _isComposing;

    public event Action<int, Vector2>? PointerDown,
        PointerMoved,
        PointerUp;

    /// <summary>
    /// Raised for every single press of a key, also while another key of the same action is held, and for a second
    /// press within one step. <see cref="Time"/> says when.
    /// </summary>
    public event Action<Key>? KeyPressed;

    /// <summary>
    /// The system took the pointer away: what it held is let go, and nothing was clicked. <see cref="PointerUp"/>
    /// follows.
    /// </summary>
    public event Action<int>? PointerLost;

    /// <summary>The place of the mouse and how far its wheel was turned: y upwards, in notches.</summary>
    public event Action<Vector2, Vector2>? Scrolled;

    /// <summary>Whether a screen lies at that point. A press there doesn't reach the world behind it.</summary>
    public Func<Vector2, bool> IsCovered { get; set; } = _ => false;

    public Vector2 MousePlace { get; private set; }

    /// <summary>Fingers on the screen; a mouse whose button is down counts as one.</summary>
    public int PointersDown => _pressed.Count;

    public bool IsTouched => _pressed.Count > (_pressed.ContainsKey(InputEvent.Mouse) ? 1 : 0);

    /// <summary>When the event that is being told happened, in wall-clock seconds.</summary>
    public double Time { get; private set; }

    /// <summary>
    /// Wall-clock seconds at which the present step ends. After a slow picture that lies well behind now, and what was
    /// pressed since comes with the next steps.
    /// </summary>
    public double StepEnd { get; private set; }

    /// <summary>The field that is being written in. While there is one, keys write and the hero stands still.</summary>
    public ITextField? Field
    {
        get => _field;
        set
        {
            if (_field == value)
                return;
            if (_isComposing)
                _field?.Compose("");
            (_field, _isComposing) = (value, false);
            if (value is not null)
                LoseKeys();
        }
    }

    /// <summary>
    /// Gets all keys to itself, for a screen that lies in front of the whole game. Whatever is held down when it comes
    /// or goes is lost, so that no press begins on one side and ends on the other.
    /// </summary>
    public Action<Key>? KeyListener
    {
        get => _keyListener;
        set
        {
            if (_keyListener == value)
                return;
            _keyListener = value;
            LoseAll();
        }
    }

    /// <summary>An action that lasts as long as the game.</summary>
    public InputAction Add(string name, params Key[] keys) => Add(owner: null, name, keys);

    /// <summary>An action that works while its component is active, and ends with it.</summary>
    public InputAction Add(Component? owner, string name, params Key[] keys)
    {
        var action = new InputAction(owner, name, keys);
        _actions.Add(action);
        return action;
    }

    /// <summary>
    /// Whether the key is held down, also while a text is being written: Shift and Control count there.
    /// </summary>
    public bool IsDown(Key key) => _down.Contains(key);

    public void Feed(in InputEvent happened) => _waiting.Enqueue(happened);

    /// <summary>Takes in all that happened before the end of the step that begins now.</summary>
    public void Begin(double stepEnd)
    {
        StepEnd = stepEnd;
        _actions.RemoveAll(static action => action.IsOver);
        foreach (InputAction action in _actions)
            action.Begin();
        _touchedNow.Clear();
        while (_waiting.TryPeek(out InputEvent next) && next.Time < stepEnd)
        {
            // A touch lasts one step at least, or nobody who asks what is held would see a quick one.
            if (next.Kind == InputKind.PointerUp && _touchedNow.Contains(next.Pointer))
                break;
            Take(_waiting.Dequeue());
        }
    }

    bool IsCommand =>
        IsDown(Key.LeftControl) || IsDown(Key.RightControl) || IsDown(Key.LeftSystem) || IsDown(Key.RightSystem);

    void Take(in InputEvent happened)
    {
        Time = happened.Time;
        switch (happened.Kind)
        {
            case InputKind.KeyDown:
                _down.Add(happened.Key);
                if (_field is null)
                    Press(happened.Key);
                else if (!_isComposing)
                    Write(_field, happened.Key);
                break;
            case InputKind.KeyRepeat:
                if (!_isComposing)
                    _field?.Press(happened.Key);
                break;
            case InputKind.KeyUp:
                _down.Remove(happened.Key);
                Release(happened.Key);
                break;
            case InputKind.AllLost:
                _down.Clear();
                _stick = Key.None;
                LoseAll();
                break;
            case InputKind.Stick:
                Push(happened.Place);
                break;
            case InputKind.PointerLost:
                Lose(happened.Pointer);
                break;
            case InputKind.Scroll:
                Scrolled.Tell(MousePlace, happened.Place, "input");
                break;
            case InputKind.Text:
                _isComposing = false;
                _field?.Type(happened.Text);
                break;
            case InputKind.Composition:
                _isComposing = happened.Text.Length > 0;
                _field?.Compose(happened.Text);
                break;
            default:
                Point(happened);
                break;
        }
    }

    void Write(ITextField field, Key key)
    {
        if (key == Key.V && IsCommand)
            field.Type(Game.Of<IDesktop>().Clipboard);
        else
            field.Press(key);
    }

    void Point(in InputEvent happened)
    {
        (int pointer, Vector2 place) = (happened.Pointer, happened.Place);
        if (pointer == InputEvent.Mouse)
            MousePlace = place;
        Key key = pointer == InputEvent.Mouse ? Key.MouseLeft : Key.Touch;
        switch (happened.Kind)
        {
            case InputKind.PointerDown:
                _touchedNow.Add(pointer);
                _pressed[pointer] = place;
                // Asked first: the press may close the screen that it falls on.
                bool isCovered = IsCovered(place);
                PointerDown.Tell(pointer, place, "input");
                if (!isCovered && _inWorld.Add(pointer))
                    Press(key);
                break;
            case InputKind.PointerMove:
                // Should the system take the pointer away, this is where it ends.
                if (_pressed.ContainsKey(pointer))
                    _pressed[pointer] = place;
                PointerMoved.Tell(pointer, place, "input");
                break;
            case InputKind.PointerUp:
                _pressed.Remove(pointer);
                PointerUp.Tell(pointer, place, "input");
                if (!_inWorld.Remove(pointer))
                    break;
                // All fingers are one key, which the last of them releases.
                if (key == Key.MouseLeft || _inWorld.All(other => other == InputEvent.Mouse))
                    Release(key);
                break;
        }
    }

    void Lose(int pointer)
    {
        if (!_pressed.TryGetValue(pointer, out Vector2 place))
            return;
        PointerLost.Tell(pointer, "input");
        Point(new(Time, InputKind.PointerUp, Pointer: pointer, Place: place));
    }

    void Push(Vector2 stick)
    {
        Key way = WayOf(stick, least: _stick == Key.None ? StickOn : StickOff);
        if (way == _stick)
            return;
        Key before = _stick;
        _stick = way;
        if (way != Key.None)
        {
            if (_field is null)
                Press(way);
            else
                _field.Press(way);
        }
        if (before != Key.None)
            Release(before);
    }

    Key WayOf(Vector2 stick, float least)
    {
        // A thumb that trembles between two ways holds the one with which it began.
        const float Clearly = 1.3f;
        (float across, float up) = (MathF.Abs(stick.X), MathF.Abs(stick.Y));
        if (MathF.Max(across, up) < least)
            return Key.None;
        if (_stick == (stick.X > 0 ? Key.StickRight : Key.StickLeft))
            across *= Clearly;
        else if (_stick == (stick.Y > 0 ? Key.StickUp : Key.StickDown))
            up *= Clearly;
        if (across > up)
            return stick.X > 0 ? Key.StickRight : Key.StickLeft;
        return stick.Y > 0 ? Key.StickUp : Key.StickDown;
    }

    void Press(Key key)
    {
        if (_keyListener is not null)
        {
            _keyListener.Tell(key, "input");
            return;
        }
        KeyPressed.Tell(key, "input");
        // The press that brings a listener is not heard by anybody after it.
        for (int i = 0; i < _actions.Count && _keyListener is null; i++)
            _actions[i].Press(key);
    }

    void Release(Key key)
    {
        for (int i = 0; i < _actions.Count; i++)
            _actions[i].Release(key);
    }

    void LoseAll()
    {
        foreach (int pointer in _pressed.Keys.ToArray())
            Lose(pointer);
        LoseKeys();
    }

    void LoseKeys()
    {
        for (int i = 0; i < _actions.Count; i++)
            _actions[i].Lose();
        _inWorld.Clear();
    }
}
