using System.Numerics;
using Engine;

/// <summary>
/// Points at one part of the screen: with a bright ring around it and a hand that taps it, while everything else is
/// darker.
/// </summary>
public class ScreenPointer : Component
{
    const float RoomAround = 14,
        PulseUnits = 5,
        PulseSeconds = 1.2f,
        Far = 12000,
        HandHeight = 166,
        KeyHeight = 96,
        SearchSeconds = 0.2f;

    /// <summary>
    /// The names of the screen and of the part in it, such as "Equip/close". Empty if <see cref="Find"/> is overridden.
    /// </summary>
    public string target = "";

    /// <summary>A hole in the dark with a bright edge.</summary>
    public required Box ring;
    public required TappingHand hand;

    /// <summary>Players who use keys see the key that presses the part instead of the hand.</summary>
    public required TappingHand key;

    /// <summary>The dark on each side of the hole.</summary>
    public required Box above,
        below,
        left,
        right;

    Box? _found;
    double _nextSearch;

    /// <summary>The part itself; null as long as it can't be seen.</summary>
    public Box? Found
    {
        get
        {
            if (_found is not { Object.IsActive: true })
                _found = Find();
            return _found;
        }
    }

    protected virtual Box? Find()
    {
        // It may take long until the part appears, and each search goes through the whole tree.
        if (!Clock.IsRealOver(_nextSearch))
            return null;
        _nextSearch = Clock.RealTime + SearchSeconds;
        SceneObject? at = Game.Tree.Root;
        foreach (string name in target.Split('/'))
            at = at?.FindBelow(name, alsoInactive: false);
        // A blessing moves out of its slot to attract attention, so the pointer follows it.
        if (at?.Get<BingoSlotUI>()?.tile is { } blessing)
            at = blessing.Object;
        return at?.Get<Box>();
    }

    protected override void Disabled() => (_found, _nextSearch) = (null, 0);

    protected override void LateUpdate()
    {
        Box? found = Found;
        bool byKeys = Game.Own<LastHand>().Now == Hand.Keys;
        foreach (Box part in (ReadOnlySpan<Box>)[ring, above, below, left, right])
            part.Object.IsOn = found is not null;
        // The key is only shown once it works. A tap on the part itself counts even earlier.
        bool isKeyHeard = byKeys && TutorialManager.Instance.Taps.IsReadable;
        (hand.Object.IsOn, key.Object.IsOn) = (found is not null && !byKeys, found is not null && isKeyHeard);
        if (found is null)
            return;
        Area area = found.AreaOnCanvas;
        float room = RoomAround + PulseUnits * MathF.Sin((float)(Clock.RealTime / PulseSeconds % 1) * MathF.Tau);
        Vector2 middle = area.Middle - CanvasFit.Middle,
            half = area.Size / 2 + new Vector2(room);
        Lay(ring, middle, 2 * half);
        Lay(above, middle + new Vector2(0, half.Y + Far / 2), new(Far));
        Lay(below, middle - new Vector2(0, half.Y + Far / 2), new(Far));
        Lay(left, middle - new Vector2(half.X + Far / 2, 0), new(Far, 2 * half.Y));
        Lay(right, middle + new Vector2(half.X + Far / 2, 0), new(Far, 2 * half.Y));
        if (byKeys)
            key.TapAt(Around(middle, half));
        else
            hand.TapAt(Below(middle, half));
    }

    /// <summary>
    /// Where the hand taps without hiding the words on the part: at its lower edge, or beside it near the lower edge of
    /// the window.
    /// </summary>
    Vector2 Below(Vector2 middle, Vector2 half)
    {
        float lowest = Game.Screens.Window.Least.Y - CanvasFit.Height / 2 + HandHeight;
        return middle.Y - half.Y >= lowest ? middle - new Vector2(0, half.Y) : new(middle.X + half.X, lowest);
    }

    /// <summary>
    /// Where the whole key lies beside the part, since it would hide words on it: below it, or where there is room.
    /// </summary>
    Vector2 Around(Vector2 middle, Vector2 half)
    {
        Vector2 size = key.Object.Need<Box>().size,
            aside = half + size / 2,
            least = Game.Screens.Window.Least - CanvasFit.Middle,
            most = Game.Screens.Window.Most - CanvasFit.Middle;
        return middle
            + (
                middle.Y - half.Y - KeyHeight >= least.Y ? new Vector2(0, -aside.Y)
                : middle.X + half.X + size.X <= most.X ? new Vector2(aside.X, 0)
                : new Vector2(0, aside.Y)
            );
    }

    static void Lay(Box box, Vector2 middle, Vector2 size) => (box.at, box.size) = (new(new(0.5f, 0.5f), middle), size);
}
