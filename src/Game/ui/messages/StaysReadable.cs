using Engine;

/// <summary>Lies where short messages come, and has to be read beside them: they give way to it.</summary>
public sealed class StaysReadable : Component
{
    Box Box => Object.Need<Box>();

    protected override void Enabled() => PopupCanvasManager.Instance.messages.Readable.Add(Box);

    protected override void Disabled() => PopupCanvasManager.InstanceOrNone?.messages.Readable.Remove(Box);
}
