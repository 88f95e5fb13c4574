using Engine;

/// <summary>
/// Hears who presses a button that is still locked, for its screen to say what is missing. In its file it stands before
/// the button: the first one that takes a press gets it.
/// </summary>
public sealed class LockedPress : Touchable
{
    public event Action? Pressed;

    public override bool TakesPresses => !Object.Need<Button>().isPressable;

    protected override void Click(Pointer pointer) => Pressed?.Invoke();
}
