using Engine;

/// <summary>
/// On words that lie where the pad for thumbs appears. While it is there, they are read at the upper edge.
/// </summary>
public sealed class ClearOfThumb : Component
{
    /// <summary>How far below that edge: under the life of a boss.</summary>
    public float depth = 280;

    protected override void LateUpdate()
    {
        Box words = Object.Need<Box>();
        Area lies = words.AreaOnCanvas,
            usual = new(lies.Least - words.Shift, lies.Size),
            panel = Object.Parent!.Need<Box>().AreaOnCanvas; // They lie in one.
        bool isUnderThumb =
            CameraController.TryGetInstance(out CameraController? camera)
            && camera.Thumb is { } thumb
            && usual.Touches(thumb);
        words.Shift = isUnderThumb
            ? new(panel.Middle.X - usual.Middle.X, panel.Most.Y - depth - usual.Most.Y)
            : default;
    }
}
