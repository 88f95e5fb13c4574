using Engine;

/// <summary>
/// On something that lies where short messages appear, but has to stay readable: <see cref="SystemMessages"/> move out
/// of its way.
/// </summary>
public sealed class StaysReadable : Component
{
    Box Box => Object.Need<Box>();

    protected override void Enabled() => PopupCanvasManager.Instance.messages.Readable.Add(Box);

    protected override void Disabled() => PopupCanvasManager.InstanceOrNone?.messages.Readable.Remove(Box);
}
