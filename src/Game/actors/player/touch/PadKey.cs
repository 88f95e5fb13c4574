using Engine;

/// <summary>
/// One of the four keys of the pad. A key answers to the finger that pressed it first, until that leaves it.
/// </summary>
public sealed class PadKey : Touchable
{
    public required Image face;

    /// <summary>Seen at full strength, however faint the pad is.</summary>
    public required Box light;

    int? _finger;

    /// <summary>True when finger or key was taken away: then nothing was meant.</summary>
    public event Action<bool>? Released;
    public event Action? Pressed;

    /// <summary>
    /// The keys work also while all screens are hidden for a film: whoever films a fight has to fight.
    /// </summary>
    public override bool WorksHidden => true;

    /// <summary>Call it before the key goes from under the finger. Nothing was meant by that.</summary>
    public void Drop()
    {
        if (_finger is null)
            return;
        _finger = null;
        Released?.Invoke(true);
    }

    protected override void PointerDown(Pointer pointer)
    {
        if (_finger is not null)
            return;
        _finger = pointer.Number;
        Pressed?.Invoke();
    }

    protected override void PointerLeft(Pointer pointer) => LetGo(pointer);

    protected override void PointerUp(Pointer pointer) => LetGo(pointer);

    void LetGo(Pointer pointer)
    {
        if (_finger != pointer.Number)
            return;
        _finger = null;
        Released?.Invoke(pointer.WasLost);
    }
}
