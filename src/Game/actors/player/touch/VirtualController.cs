using Engine;

/// <summary>The pad on the screen: four keys that steer the hero.</summary>
public sealed class VirtualController : Component
{
    public required PadKey upButton,
        downButton,
        leftButton,
        rightButton;

    readonly Dictionary<PadKey, Picture?> _faces = [];

    public static event Action<Direction>? OnVirtualMoveStart
    {
        add => Presses.Begun += value;
        remove => Presses.Begun -= value;
    }

    public static event Action<Direction>? OnVirtualMoveCancel
    {
        add => Presses.Ended += value;
        remove => Presses.Ended -= value;
    }

    static ScreenPresses Presses => Game.Own<ScreenPresses>();

    /// <summary>The way in which a press of the screen steers, by the pad or not; null for none.</summary>
    public Direction? Held => Presses.Now?.HeldWay;

    /// <summary>Whether a key is marked. Players who never touch the pad must see that too.</summary>
    public bool ShowsBetterWay { get; private set; }

    /// <summary>Steers that way, if <see cref="ScreenPresses.MayBegin"/>.</summary>
    public void BeginDirectionalInput(Direction direction) => Presses.Begin(new(direction));

    /// <summary>Only the direction that is held can be let go.</summary>
    public void ReleaseDirectionalInput(Direction direction)
    {
        if (Presses.Now is { } press && press.HeldWay == direction)
            Presses.End(press);
    }

    /// <summary>
    /// Ends what is pressed, whoever did it, and all that the hero does. A finger that is lost ends only its press.
    /// </summary>
    public void AbortDirectionalInput()
    {
        if (Held is { } way)
            GameManager.Instance.ActivePlayer?.thisController.VirtualMoveAbort(way);
        Presses.AbortNow();
    }

    /// <summary>Marks a key because its direction is a better one than the others.</summary>
    public void SetDirectionalEnforceVisual(Direction direction, Picture? enforceSprite)
    {
        ClearDirectionalEnforceVisual();
        if (enforceSprite is null || KeyOf(direction) is not { } key)
            return;
        (key.face.picture, ShowsBetterWay) = (enforceSprite, true);
    }

    public void ClearDirectionalEnforceVisual()
    {
        ShowsBetterWay = false;
        foreach ((PadKey key, Picture? face) in _faces)
            key.face.picture = face;
    }

    public PadKey? KeyOf(Direction direction) =>
        direction switch
        {
            Direction.Up => upButton,
            Direction.Down => downButton,
            Direction.Left => leftButton,
            Direction.Right => rightButton,
            _ => null,
        };

    protected override void Created()
    {
        foreach (Direction direction in (Direction[])[Direction.Up, Direction.Down, Direction.Left, Direction.Right])
        {
            PadKey key = KeyOf(direction)!; // These four have keys.
            key.Way = direction;
            _faces[key] = key.face.picture;
        }
    }

    protected override void Disabled()
    {
        ClearDirectionalEnforceVisual();
        Presses.AbortNow();
    }
}
