using System.Numerics;
using Engine;

/// <summary>The player's keys, fingers and mouse.</summary>
public sealed partial class GameDriver
{
    /// <summary>
    /// How long an ordinary hand takes from seeing something to pressing. The game must be fair to it.
    /// </summary>
    public const double HandSeconds = 0.42;

    /// <summary>The key that leads the hero in that direction.</summary>
    public static Key KeyOf(Direction way) =>
        way switch
        {
            Direction.Up => Key.W,
            Direction.Down => Key.S,
            Direction.Left => Key.A,
            _ => Key.D,
        };

    public void KeyDown(Key key) => Feed(new InputEvent { Kind = InputKind.KeyDown, Key = key });

    public void KeyUp(Key key) => Feed(new InputEvent { Kind = InputKind.KeyUp, Key = key });

    /// <summary>Takes all keys and fingers from the game, as when another window comes to the front.</summary>
    public void LiftAll() => Feed(new InputEvent { Kind = InputKind.AllLost });

    /// <summary>After it the player can press because of what has just come, such as red.</summary>
    public void LetPlayerSee() => Run((float)HandSeconds);

    public void Press(Key key, float seconds = 0.05f)
    {
        KeyDown(key);
        Run(seconds);
        KeyUp(key);
        Step();
    }

    /// <summary>Taps a place of the canvas, counted from its lower left corner.</summary>
    public void Tap(Vector2 place, float seconds = 0.05f, int finger = 1)
    {
        Feed(InputKind.PointerDown, finger, place);
        Run(seconds);
        Feed(InputKind.PointerUp, finger, place);
        Step();
    }

    /// <summary>A finger that stays where it is, for tests with several.</summary>
    public void Touch(int finger, Vector2 place) => Point(InputKind.PointerDown, finger, place);

    public void MoveFinger(int finger, Vector2 place) => Point(InputKind.PointerMove, finger, place);

    public void Lift(int finger, Vector2 place) => Point(InputKind.PointerUp, finger, place);

    /// <summary>Taps where a player sees the element: what lies in front of it gets the press.</summary>
    public void Click(Component element) => Tap(PlaceOf(element));

    /// <summary>
    /// A finger that goes straight from one place to another. It rests first, if something is picked up by that.
    /// </summary>
    public void Drag(Vector2 from, Vector2 to, float seconds = 0.3f, float restSeconds = 0)
    {
        Feed(InputKind.PointerDown, 1, from);
        Run(restSeconds);
        int steps = Math.Max(1, (int)(seconds * Clock.StepsPerSecond));
        for (int i = 1; i <= steps; i++)
        {
            Feed(InputKind.PointerMove, 1, Vector2.Lerp(from, to, i / (float)steps));
            Step();
        }
        Feed(InputKind.PointerUp, 1, to);
        Step();
    }

    public void Drag(Component element, Component onto, float restSeconds = 0) =>
        Drag(PlaceOf(element), PlaceOf(onto), restSeconds: restSeconds);

    /// <param name="part">From 0 to 1.</param>
    public void Slide(Slider slider, float part)
    {
        Area line = slider.Object.Get<Box>().AreaOnCanvas;
        // Just beside an end, since a press on the very edge may miss it.
        Tap(new(line.Least.X + Math.Clamp(part * line.Size.X, 1, line.Size.X - 1), line.Middle.Y));
    }

    /// <summary>The row that shows that record of a list, which is scrolled there first.</summary>
    public T RowOf<T>(Rows list, int record)
        where T : Component
    {
        if (record >= list.Count)
            throw new ArgumentOutOfRangeException(nameof(record), $"{list} has {list.Count} records.");
        list.GoTo(record);
        Step();
        var rows = new List<T>();
        list.Object.GetAllInChildren(rows);
        return rows.First(row => list.RecordOf(row.Object) == record);
    }

    /// <summary>Turns the wheel over the element; lists go down with negative notches.</summary>
    public void Scroll(Component element, float notches)
    {
        Feed(InputKind.PointerMove, InputEvent.Mouse, PlaceOf(element));
        Feed(new InputEvent { Kind = InputKind.Scroll, Place = new(0, notches) });
        Step();
    }

    /// <summary>Writes into the open text field.</summary>
    public void Type(string text)
    {
        if (Input.Field is null)
            throw new InvalidOperationException("No text field is being written in.");
        Feed(new InputEvent { Kind = InputKind.Text, Text = text });
        Step();
    }

    public Vector2 PlaceOf(Component element)
    {
        Game.Screens.Layout();
        Box box = element.Object.GetInParents<Box>()
            ?? throw new InvalidOperationException($"{element} is on no screen.");
        if (!element.Object.IsActive)
            throw new InvalidOperationException($"{element} is not shown.");
        return box.AreaOnCanvas.Middle;
    }

    void Point(InputKind kind, int finger, Vector2 place)
    {
        Feed(kind, finger, place);
        Step();
    }

    void Feed(InputKind kind, int finger, Vector2 place) =>
        Feed(
            new()
            {
                Kind = kind,
                Pointer = finger,
                Place = place,
            }
        );

    void Feed(in InputEvent happened) =>
        Input.Feed(happened with { Time = (Game.Clock.Step + 0.5) / Clock.StepsPerSecond });
}
