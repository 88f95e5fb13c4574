using System.Numerics;
using Engine;

/// <summary>
/// Shows the name of a number in the HUD when the mouse points at it or a finger touches it. In the first run on a
/// device it also names all of them once, one after the other.
/// </summary>
public sealed class NumberNames : Component
{
    /// <summary>The key under which the device remembers that all numbers were named.</summary>
    const string NamedKey = "hero_numbers_named";

    const float TouchedSeconds = 2,
        EachSeconds = 2,
        QuietSeconds = 2,
        Gap = 8;

    public required Box label;
    public required Text words,
        about;

    /// <summary>The scale of the label in wide windows, where the numbers are larger, too.</summary>
    public float wideScale = 1.6f;

    readonly List<NumberName> _numbers = [];
    NumberName? _named,
        _touched;
    Vector2? _mouse;
    double _touchedUntil;

    /// <summary>
    /// When the naming of all numbers begins. It is in game time, since nobody could read a name behind a screen that
    /// pauses the game. Null while there is nothing to name.
    /// </summary>
    double? _toldFrom;

    /// <summary>The number that is seen at that place.</summary>
    public NumberName? Find(Vector2 place)
    {
        foreach (NumberName number in _numbers)
            if (number.IsSeen && number.Area.Contains(place) && !number.IsSeenThrough)
                return number;
        return null;
    }

    // It lies in the panel of all numbers.
    protected override void Created() => Object.Parent!.GetAllInChildren(_numbers, alsoInactive: true);

    protected override void Enabled()
    {
        Game.Of<Input>().PointerDown += Touch;
        Game.Of<Input>().PointerMoved += Move;
        EventManager.Instance.OnRoomStart += RoomStarted;
    }

    protected override void Disabled()
    {
        Game.Of<Input>().PointerDown -= Touch;
        Game.Of<Input>().PointerMoved -= Move;
        EventManager.Instance.OnRoomStart -= RoomStarted;
        _toldFrom = null;
        _touched = null;
        _mouse = null;
    }

    protected override void LateUpdate() => Say(FindPointed() ?? FindTouched() ?? TellNext());

    NumberName? FindPointed() =>
        _mouse is { } at && Game.Own<LastHand>().Now == Hand.Mouse && UIManager.Instance.CurrentOpenPopup is null
            ? Find(at)
            : null;

    NumberName? FindTouched() => Clock.IsRealOver(_touchedUntil) ? null : _touched;

    void Move(int pointer, Vector2 place) => _mouse = pointer == InputEvent.Mouse ? place : null;

    void Touch(int pointer, Vector2 place)
    {
        // A touch on the pad that steers the hero isn't meant for a number behind it.
        if (!Game.Screens.Covers(place) && Find(place) is { } number)
        {
            _touched = number;
            _touchedUntil = Clock.RealTime + TouchedSeconds;
        }
    }

    void RoomStarted(Room room)
    {
        if (FirstRuns.AreNow)
            NumberNotes.TellHeldItems(_numbers);
        if (GameManager.Instance.CurrentState != GameManager.GameState.InRun)
            return;
        NumberNotes.TellBoughtStats(_numbers);
        if (_numbers.Exists(IsUntold))
            _toldFrom ??= Clock.Time + QuietSeconds;
    }

    /// <summary>The number whose turn it is. After the last one the device remembers that all were named.</summary>
    NumberName? TellNext()
    {
        if (_toldFrom is not { } from || !Clock.IsOver(from))
            return null;
        int place = (int)((Clock.Time - from) / EachSeconds);
        foreach (NumberName number in _numbers)
        {
            if (!IsUntold(number))
                continue;
            if (place == 0)
                return number;
            place--;
        }
        _toldFrom = null;
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt(NamedKey, 1);
        store.FlushSoon();
        return null;
    }

    /// <summary>True for a number that wasn't named yet. Money and what was bought have notes of their own.</summary>
    static bool IsUntold(NumberName number) =>
        number is { IsSeen: true, item: null, source: null } && Game.Of<KeyValueStore>().GetInt(NamedKey) == 0;

    void Say(NumberName? number)
    {
        label.Object.IsOn = number is not null;
        if (number == _named)
            return;
        _named = number;
        if (number is null)
            return;
        bool isColumn = WhenWide.IsWide(Game.Screens);
        label.Object.LocalScale = new(isColumn ? wideScale : 1);
        Write(number);
        label.LayoutNow();
        Place(number, isColumn);
    }

    /// <summary>
    /// Lays the label beside a number, on the side where it hides neither other numbers nor the fight.
    /// </summary>
    /// <param name="isColumn">Whether the hero's numbers stand below each other instead of in a row.</param>
    void Place(NumberName number, bool isColumn)
    {
        Area all = Object.Need<Box>().AreaOnCanvas;
        (Vector2 pivot, Vector2 place) =
            number.item is not null ? BelowUpperEdge(number.Area)
            : !number.Object.IsIn(Object) ? AtLeftEdge(number.Area, all, hasRoomAbove: isColumn)
            : isColumn ? LeftOfColumn(number.Area)
            : AboveRow(number.Area, all);
        label.pivot = pivot;
        label.at = new(Vector2.Zero, place - all.Least);
    }

    // Each gives the pivot of the label, and where on the canvas that lies.

    static (Vector2 Pivot, Vector2 Place) BelowUpperEdge(Area one) => (Vector2.One, new(one.Most.X, one.Least.Y - Gap));

    static (Vector2 Pivot, Vector2 Place) LeftOfColumn(Area one) =>
        (new(1, 0.5f), new(one.Least.X - Gap, one.Middle.Y));

    (Vector2 Pivot, Vector2 Place) AboveRow(Area one, Area all)
    {
        float half = label.AreaOnCanvas.Size.X / 2;
        return (new(0.5f, 0), new(Math.Min(one.Middle.X, all.Most.X - half - Gap), one.Most.Y + Gap));
    }

    static (Vector2 Pivot, Vector2 Place) AtLeftEdge(Area one, Area all, bool hasRoomAbove)
    {
        if (one.Middle.Y > all.Middle.Y)
            return (new(0, 1), one.Least - new Vector2(0, Gap));
        if (hasRoomAbove)
            return (Vector2.Zero, new(one.Least.X, one.Most.Y + Gap));
        // Beside it, since somebody may fight above the number.
        return (new(0, 0.5f), new(one.Most.X + Gap, one.Middle.Y));
    }

    void Write(NumberName number)
    {
        about.Object.IsOn = number.item is not null;
        about.Show(number.item?.localizedDescription?.Name ?? "");
        words.WriteBy(() => number.ShownName);
    }
}
