using System.Numerics;
using Engine;

/// <summary>
/// Names the number that the mouse points at or a finger touches; in the first run of a device each of them once, one
/// after the other.
/// </summary>
public sealed class NumberNames : Component
{
    /// <summary>Under which the device remembers that the numbers were named.</summary>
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
    /// In game time, since nobody reads a name behind a screen for which play waits. Null when all of them were named.
    /// </summary>
    double? _toldFrom;

    /// <summary>The number that is seen at that place.</summary>
    public NumberName? Find(Vector2 place)
    {
        foreach (NumberName number in _numbers)
            if (number.IsActive && number.Area.Contains(place))
                return number;
        return null;
    }

    /// <summary>Finds all numbers of the panel around it.</summary>
    protected override void Created() => Object.Parent!.GetAllInChildren(_numbers, alsoInactive: true);

    protected override void Enabled()
    {
        Game.Of<Input>().PointerDown += Touch;
        Game.Of<Input>().PointerMoved += Move;
        EventManager.Instance.OnRoomStart += RoomStarted;
        Say(null);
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

    protected override void LateUpdate()
    {
        NumberName? pointed =
            _mouse is { } at && Game.Own<LastHand>().Now == Hand.Mouse && UIManager.Instance.CurrentOpenPopup is null
                ? Find(at)
                : null;
        Say(pointed ?? (Clock.IsRealOver(_touchedUntil) ? null : _touched) ?? TellNext());
    }

    void Move(int pointer, Vector2 place) => _mouse = pointer == InputEvent.Mouse ? place : null;

    void Touch(int pointer, Vector2 place)
    {
        // A thumb on the pad means the pad.
        if (!Game.Screens.Covers(place) && Find(place) is { } number)
        {
            _touched = number;
            _touchedUntil = Clock.RealTime + TouchedSeconds;
        }
    }

    void RoomStarted(Room room)
    {
        if (FirstRuns.AreNow)
            foreach (NumberName number in _numbers)
                if (number.item is { } held && ItemManager.Instance.GetItemCount((ItemIDType)held.itemID) > 0)
                    Game.Own<FirstNotes>().Tell(held);
        if (GameManager.Instance.CurrentState != GameManager.GameState.InRun)
            return;
        // A label beside so small a number was overlooked, and the heart taken for a spare life.
        foreach (NumberName number in _numbers)
            if (number is { IsActive: true, source: not null, stat: { } bought })
                Game.Own<FirstNotes>().Tell($"bought_{bought.Name}", () => $"{SignOf(number)} {NameOf(number)}");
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
        number is { IsActive: true, item: null, source: null } && Game.Of<KeyValueStore>().GetInt(NamedKey) == 0;

    static string SignOf(NumberName number) =>
        number.Object.GetInChildren<Image>()?.picture is { } sign ? $"<sprite={sign.Name}>" : "";

    static string NameOf(NumberName number)
    {
        Texts texts = Game.Of<Texts>();
        string name = (number.item?.localizedName ?? number.stat) is { } named ? texts.Of(named) : "";
        return number.source is { } source ? $"{name} · {texts.Of(source)}" : name;
    }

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

    /// <summary>Above a line of the hero's numbers, and beside a column.</summary>
    void Place(NumberName number, bool isColumn)
    {
        Area all = Object.Need<Box>().AreaOnCanvas,
            one = number.Area;
        if (number.item is not null)
        {
            label.pivot = Vector2.One;
            label.at = new(Vector2.Zero, new Vector2(one.Most.X, one.Least.Y - Gap) - all.Least);
            return;
        }
        if (!number.Object.IsIn(Object))
        {
            PlaceAtLeftEdge(one, all, isColumn);
            return;
        }
        if (isColumn)
        {
            label.pivot = new(1, 0.5f);
            label.at = new(Vector2.Zero, new Vector2(one.Least.X - Gap, one.Middle.Y) - all.Least);
            return;
        }
        float half = label.AreaOnCanvas.Size.X / 2,
            middle = Math.Min(one.Middle.X, all.Most.X - half - Gap);
        label.pivot = new(0.5f, 0);
        label.at = new(Vector2.Zero, new Vector2(middle, one.Most.Y + Gap) - all.Least);
    }

    void PlaceAtLeftEdge(Area one, Area all, bool hasRoomAbove)
    {
        Vector2 place;
        if (one.Middle.Y > all.Middle.Y)
        {
            label.pivot = new(0, 1);
            place = one.Least - new Vector2(0, Gap);
        }
        else if (hasRoomAbove)
        {
            label.pivot = Vector2.Zero;
            place = new(one.Least.X, one.Most.Y + Gap);
        }
        else
        {
            // Somebody may fight above the number.
            label.pivot = new(0, 0.5f);
            place = new(one.Most.X + Gap, one.Middle.Y);
        }
        label.at = new(Vector2.Zero, place - all.Least);
    }

    void Write(NumberName number)
    {
        about.Object.IsOn = number.item is not null;
        about.Show(number.item?.localizedDescription?.Name ?? "");
        words.WriteBy(() => NameOf(number));
    }
}
