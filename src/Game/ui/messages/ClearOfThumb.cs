using Engine;

/// <summary>
/// On words that lie where the pad for thumbs appears. If it hides them, they are read at the upper edge. They stay
/// there until they go, since words that keep moving are hard to read.
/// </summary>
public sealed class ClearOfThumb : Component
{
    /// <summary>How far below that edge: under the life of a boss.</summary>
    public float depth = 280;

    bool _isPlaced;

    protected override void Enabled() => _isPlaced = false;

    protected override void LateUpdate()
    {
        Box words = Object.Need<Box>();
        if (!_isPlaced)
        {
            // Before their first picture, or that would still show them under the thumb.
            (_isPlaced, words.Shift) = (true, default);
            words.LayoutNow();
        }
        if (
            words.Shift != default
            || !CameraController.TryGetInstance(out CameraController? camera)
            || camera.Thumb is not { } thumb
        )
            return;
        Area lies = words.AreaOnCanvas,
            panel = Object.Parent!.Need<Box>().AreaOnCanvas; // They lie in one.
        if (lies.Touches(thumb))
            words.Shift = new(panel.Middle.X - lies.Middle.X, panel.Most.Y - depth - lies.Most.Y);
    }
}
