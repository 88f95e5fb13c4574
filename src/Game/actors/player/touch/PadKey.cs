using Engine;

/// <summary>
/// One of the four keys of the pad. A key answers to the finger that pressed it first, until that leaves it.
/// </summary>
public sealed class PadKey : Touchable
{
    public required Image face;

    /// <summary>Seen at full strength, however faint the pad is.</summary>
    public required Box light;

    /// <summary>Null while no finger presses it.</summary>
    (int Finger, Press Press)? _held;

    /// <summary>
    /// The keys work also while all screens are hidden for a film: whoever films a fight has to fight.
    /// </summary>
    public override bool WorksHidden => true;

    /// <summary>Given by the pad.</summary>
    internal Direction Way { get; set; }

    static ScreenPresses Presses => Game.Own<ScreenPresses>();

    protected override void PointerDown(Pointer pointer)
    {
        if (_held is not null)
            return;
        Press press = new(Way);
        _held = (pointer.Number, press);
        // The developers' gesture also knows two keys at once, though the second one doesn't steer.
        DevTopicUnlockController.NotifyVirtualMoveStart(Way);
        Presses.Begin(press);
    }

    /// <summary>The next key takes no finger that slides onto it, since a thumb often rolls on as it lifts.</summary>
    protected override void PointerLeft(Pointer pointer) => LetGo(pointer);

    protected override void PointerUp(Pointer pointer) => LetGo(pointer);

    /// <summary>It may have been lit when the pad went.</summary>
    protected override void Enabled() => ShowLight();

    protected override void LateUpdate() => ShowLight();

    /// <summary>Also for swipes and the mouse.</summary>
    void ShowLight() => light.Object.IsOn = Presses.Now?.HeldWay == Way;

    void LetGo(Pointer pointer)
    {
        if (_held is not { } held || held.Finger != pointer.Number)
            return;
        DevTopicUnlockController.NotifyVirtualMoveCancel(Way);
        _held = null;
        if (pointer.WasLost)
            Presses.Abort(held.Press);
        else
            Presses.End(held.Press);
    }
}
