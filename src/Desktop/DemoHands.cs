using System.Numerics;
using Engine;

/// <summary>
/// Plays what a player does with keys, mouse or fingers. All of it takes time: each element that one of these methods
/// yields waits for the next step of the game. Places are canvas units, y upwards.
/// </summary>
sealed class DemoHands(Input input)
{
    const double PressSeconds = 0.05,
        DragSeconds = 0.3,
        PickUpSeconds = 0.4;

    Vector2 _held;
    int _pointer;
    double _late;

    /// <summary>Wall-clock seconds, in the middle of the step that begins.</summary>
    public double Now { get; set; }

    /// <summary>From here on the demo plays with a finger, as on a phone, and not with a mouse.</summary>
    public IEnumerable<bool> UseFingers()
    {
        _pointer = 1;
        return [];
    }

    /// <summary>
    /// A pause ends with a step, so mostly a little late. The next pause is shorter by as much, so that a whole song
    /// can be played in time.
    /// </summary>
    public IEnumerable<bool> Pause(double seconds)
    {
        double end = Now - _late + seconds;
        while (Now < end)
            yield return true;
        _late = Now - end;
    }

    public IEnumerable<bool> Press(Key key, double seconds = PressSeconds)
    {
        input.Feed(new(Now, InputKind.KeyDown, key));
        foreach (bool step in Pause(seconds))
            yield return step;
        input.Feed(new(Now, InputKind.KeyUp, key));
    }

    /// <summary>Half a press: only pushes the key down, or only lets it go.</summary>
    public IEnumerable<bool> Hold(Key key, bool isDown)
    {
        input.Feed(new(Now, isDown ? InputKind.KeyDown : InputKind.KeyUp, key));
        yield return true;
    }

    public IEnumerable<bool> Type(string text)
    {
        input.Feed(new(Now, InputKind.Text, Text: text));
        yield return true;
    }

    public IEnumerable<bool> Press(Vector2 place, double seconds = PressSeconds) => Drag(place, place, seconds);

    public IEnumerable<bool> Drag(Vector2 from, Vector2 to, double seconds = DragSeconds)
    {
        Point(InputKind.PointerDown, from);
        foreach (bool step in Move(from, to, seconds))
            yield return step;
        Point(InputKind.PointerUp, to);
        yield return true;
    }

    /// <summary>Drags something without letting it go, so that a picture can be taken before the drop.</summary>
    public IEnumerable<bool> Carry(Vector2 from, Vector2 to)
    {
        _held = to;
        Point(InputKind.PointerDown, from);
        double end = Now + PickUpSeconds;
        while (Now < end)
            yield return true;
        foreach (bool step in Move(from, to, DragSeconds))
            yield return step;
    }

    public IEnumerable<bool> Drop()
    {
        Point(InputKind.PointerUp, _held);
        yield return true;
    }

    public IEnumerable<bool> Scroll(Vector2 place, float notches)
    {
        Wheel(place, notches);
        yield return true;
    }

    public void Wheel(Vector2 place, float notches)
    {
        Point(InputKind.PointerMove, place);
        input.Feed(new(Now, InputKind.Scroll, Place: new(0, notches)));
    }

    IEnumerable<bool> Move(Vector2 from, Vector2 to, double seconds)
    {
        double start = Now;
        while (Now < start + seconds)
        {
            yield return true;
            if (from != to)
                Point(InputKind.PointerMove, Vector2.Lerp(from, to, (float)Math.Min(1, (Now - start) / seconds)));
        }
    }

    void Point(InputKind kind, Vector2 place) => input.Feed(new(Now, kind, Pointer: _pointer, Place: place));
}
