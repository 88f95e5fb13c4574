using Engine;

/// <summary>
/// Steers the hero by touch, as keys do. One direction counts at a time, and a swipe presses the same keys as a thumb.
/// </summary>
public sealed class VirtualController : Component
{
    public required PadKey upButton,
        downButton,
        leftButton,
        rightButton;

    readonly Dictionary<PadKey, Picture?> _faces = [];
    Ref<PlayerController> _receiver;

    public static event Action<Direction>? OnVirtualMoveStart
    {
        add => Game.Own<Listeners>().Started += value;
        remove => Game.Own<Listeners>().Started -= value;
    }

    public static event Action<Direction>? OnVirtualMoveCancel
    {
        add => Game.Own<Listeners>().Ended += value;
        remove => Game.Own<Listeners>().Ended -= value;
    }

    /// <summary>Null for none.</summary>
    public Direction? Held { get; private set; }

    /// <summary>Whether a key is marked. Players who never touch the pad must see that too.</summary>
    public bool ShowsBetterWay { get; private set; }

    /// <summary>Steers that way. With another finger on the screen it would be a slip, and doesn't count.</summary>
    /// <param name="on">The cell on which the mouse is held; null for a finger or a foe.</param>
    public void BeginDirectionalInput(Direction direction, Grid? on = null)
    {
        if (Game.Of<Input>().PointersDown > 1)
        {
            DevTopicUnlockController.NotifyVirtualMoveStart(direction);
            return;
        }
        AbortDirectionalInput();
        _receiver = GameManager.Instance.ActivePlayer?.thisController;
        Hold(direction);
        _receiver.Now?.VirtualMoveStart(direction, on);
        Game.Own<Listeners>().TellStart(direction);
    }

    /// <summary>
    /// Turns what is held without letting it go. That is no new press, so nobody is told of one. False when the hero
    /// doesn't turn.
    /// </summary>
    public bool TryTurn(Direction from, Direction to)
    {
        if (Held != from || _receiver.Now?.HeldPress.TryTurn(to) != true)
            return false;
        Hold(to);
        return true;
    }

    /// <param name="isClick">It was a click, which sends the hero somewhere, and no tap.</param>
    public void ReleaseDirectionalInput(Direction direction, bool isClick = false)
    {
        if (Held != direction)
        {
            DevTopicUnlockController.NotifyVirtualMoveCancel(direction);
            return;
        }
        Hold(null);
        _receiver.Now?.VirtualMoveCancel(direction, isClick);
        Game.Own<Listeners>().TellEnd(direction);
    }

    /// <summary>As if it had never been pressed.</summary>
    public void AbortDirectionalInput()
    {
        if (Held is not { } direction)
            return;
        Hold(null);
        _receiver.Now?.VirtualMoveAbort(direction);
        Game.Own<Listeners>().TellEnd(direction);
    }

    /// <summary>Tells those who wait for the player to steer that he has sent the hero that way by a click.</summary>
    public static void TellSent(Direction way)
    {
        Listeners listeners = Game.Own<Listeners>();
        listeners.TellStart(way);
        listeners.TellEnd(way);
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
            _faces[key] = key.face.picture;
            key.light.Object.IsOn = false;
            key.Pressed += () =>
            {
                if (!TutorialManager.Instance.Taps.HasJustEndedLine)
                    BeginDirectionalInput(direction);
            };
            key.Released += isLost =>
            {
                if (isLost && Held == direction)
                    AbortDirectionalInput();
                else
                    ReleaseDirectionalInput(direction);
            };
        }
    }

    protected override void Disabled()
    {
        ClearDirectionalEnforceVisual();
        AbortDirectionalInput();
    }

    void Hold(Direction? direction)
    {
        if (Held is { } before && KeyOf(before) is { } old)
            old.light.Object.IsOn = false;
        Held = direction;
        if (direction is { } now && KeyOf(now) is { } key)
            key.light.Object.IsOn = true;
    }

    sealed class Listeners
    {
        public event Action<Direction>? Started,
            Ended;

        public void TellStart(Direction direction) => Started?.Invoke(direction);

        public void TellEnd(Direction direction) => Ended?.Invoke(direction);
    }
}
