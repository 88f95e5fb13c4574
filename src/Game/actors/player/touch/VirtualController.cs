using Engine;

/// <summary>
/// Steers the hero by whatever presses the screen, as keys do: the pad, swipes, and the mouse on the floor. One press
/// counts at a time.
/// </summary>
public sealed class VirtualController : Component
{
    public required PadKey upButton,
        downButton,
        leftButton,
        rightButton;

    readonly Dictionary<PadKey, Picture?> _faces = [];
    Ref<PlayerController> _receiver;

    /// <summary>Null for none.</summary>
    Press? _press;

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
    public Direction? Held => _press?.Way;

    /// <summary>Whether a key is marked. Players who never touch the pad must see that too.</summary>
    public bool ShowsBetterWay { get; private set; }

    /// <inheritdoc cref="Begin"/>
    public void BeginDirectionalInput(Direction direction) => Begin(new(direction));

    /// <summary>Only the direction that is held can be let go.</summary>
    public void ReleaseDirectionalInput(Direction direction)
    {
        if (_press is { } press && press.Way == direction)
            End(press);
        else
            DevTopicUnlockController.NotifyVirtualMoveCancel(direction);
    }

    /// <summary>As if nothing had been pressed, whoever did it.</summary>
    public void AbortDirectionalInput()
    {
        if (_press is { } press)
            Abort(press);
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

    /// <summary>Call it before the pad goes. A press by the mouse or a swipe isn't over with that.</summary>
    internal void DropKeys()
    {
        foreach (PadKey key in _faces.Keys)
            key.Drop();
    }

    /// <summary>Steers that way. With another finger on the screen it would be a slip, and doesn't count.</summary>
    internal void Begin(Press press)
    {
        if (Game.Of<Input>().PointersDown > 1)
        {
            DevTopicUnlockController.NotifyVirtualMoveStart(press.Way);
            return;
        }
        AbortDirectionalInput();
        DevTopicUnlockController.NotifyVirtualMoveStart(press.Way);
        _receiver = GameManager.Instance.ActivePlayer?.thisController;
        Hold(press);
        _receiver.Now?.HeldPress.Begin(press);
        Game.Own<Listeners>().TellStart(press.Way);
    }

    /// <summary>Call it while the finger still moves: the press counts as held only once it rests.</summary>
    internal void GoOn(Press press)
    {
        if (press == _press && _receiver.Now is { isCharging: false })
            press.BeginAnew();
    }

    /// <summary>A press that never counted, or that another has replaced, ends without effect.</summary>
    internal void End(Press press)
    {
        if (press == _press)
        {
            Hold(null);
            _receiver.Now?.HeldPress.End(press);
            Game.Own<Listeners>().TellEnd(press.Way);
        }
        DevTopicUnlockController.NotifyVirtualMoveCancel(press.Way);
    }

    /// <summary>As if it had never been pressed.</summary>
    internal void Abort(Press press)
    {
        if (press == _press)
        {
            Hold(null);
            _receiver.Now?.HeldPress.Abort(press);
            Game.Own<Listeners>().TellEnd(press.Way);
        }
        DevTopicUnlockController.NotifyVirtualMoveCancel(press.Way);
    }

    /// <summary>
    /// Turns what is held without letting it go. That is no new press, so nobody is told of one.
    /// </summary>
    internal void Turn(Press press, Direction to)
    {
        if (press == _press && _receiver.Now?.HeldPress.TryTurn(press, to) == true)
            Hold(press);
    }

    protected override void Created()
    {
        foreach (Direction direction in (Direction[])[Direction.Up, Direction.Down, Direction.Left, Direction.Right])
        {
            PadKey key = KeyOf(direction)!; // These four have keys.
            _faces[key] = key.face.picture;
            key.light.Object.IsOn = false;
            Press? press = null;
            key.Pressed += () =>
            {
                if (!TutorialManager.Instance.Taps.HasJustEndedLine)
                    Begin(press = new(direction));
            };
            key.Released += isLost =>
            {
                if (press is null)
                    return;
                if (isLost)
                    Abort(press);
                else
                    End(press);
                press = null;
            };
        }
    }

    protected override void Disabled()
    {
        ClearDirectionalEnforceVisual();
        AbortDirectionalInput();
    }

    void Hold(Press? press)
    {
        _press = press;
        foreach (PadKey key in _faces.Keys)
            key.light.Object.IsOn = press is not null && key == KeyOf(press.Way);
    }

    sealed class Listeners
    {
        public event Action<Direction>? Started,
            Ended;

        public void TellStart(Direction direction) => Started?.Invoke(direction);

        public void TellEnd(Direction direction) => Ended?.Invoke(direction);
    }
}
