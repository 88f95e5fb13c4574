using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Plays what a player does with keys, mouse or fingers. All of it takes time, so these are routines: each null that
/// they yield waits for the next step of the game. Places are canvas units, y upwards.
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
    public void UseFingers() => _pointer = 1;

    /// <summary>
    /// A pause ends with a step, so mostly a little late. The next pause is shorter by as much, so that a whole song
    /// can be played in time.
    /// </summary>
    public IEnumerable Pause(double seconds)
    {
        double end = Now - _late + seconds;
        while (Now < end)
            yield return null;
        _late = Now - end;
    }

    public IEnumerable Press(Key key, double seconds = PressSeconds)
    {
        input.Feed(new(Now, InputKind.KeyDown, key));
        foreach (object? step in Pause(seconds))
            yield return step;
        input.Feed(new(Now, InputKind.KeyUp, key));
    }

    /// <summary>Half a press: only pushes the key down, or only lets it go.</summary>
    public IEnumerable Hold(Key key, bool isDown)
    {
        input.Feed(new(Now, isDown ? InputKind.KeyDown : InputKind.KeyUp, key));
        yield return null;
    }

    public IEnumerable Type(string text)
    {
        input.Feed(new(Now, InputKind.Text, Text: text));
        yield return null;
    }

    public IEnumerable Press(Vector2 place, double seconds = PressSeconds) => Drag(place, place, seconds);

    public IEnumerable Drag(Vector2 from, Vector2 to, double seconds = DragSeconds)
    {
        Point(InputKind.PointerDown, from);
        foreach (object? step in Move(from, to, seconds))
            yield return step;
        Point(InputKind.PointerUp, to);
        yield return null;
    }

    /// <summary>Drags something without letting it go, so that a picture can be taken before the drop.</summary>
    public IEnumerable Carry(Vector2 from, Vector2 to)
    {
        _held = to;
        Point(InputKind.PointerDown, from);
        // A pause may be shorter than it is called, and then nothing would be picked up.
        double end = Now + PickUpSeconds;
        while (Now < end)
            yield return null;
        foreach (object? step in Move(from, to, DragSeconds))
            yield return step;
    }

    public IEnumerable Drop()
    {
        Point(InputKind.PointerUp, _held);
        yield return null;
    }

    public IEnumerable Scroll(Vector2 place, float notches)
    {
        Wheel(place, notches);
        yield return null;
    }

    public void Wheel(Vector2 place, float notches)
    {
        Point(InputKind.PointerMove, place);
        input.Feed(new(Now, InputKind.Scroll, Place: new(0, notches)));
    }

    IEnumerable Move(Vector2 from, Vector2 to, double seconds)
    {
        double start = Now;
        while (Now < start + seconds)
        {
            yield return null;
            if (from != to)
                Point(InputKind.PointerMove, Vector2.Lerp(from, to, (float)Math.Min(1, (Now - start) / seconds)));
        }
    }

    void Point(InputKind kind, Vector2 place) => input.Feed(new(Now, kind, Pointer: _pointer, Place: place));
}
