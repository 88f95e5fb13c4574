using System.Numerics;
using Engine;

/// <summary>
/// On words that lie over the lower part of the room, where the pad for thumbs appears. If that hides them, or they
/// hide an altar that waits for the hero, they are read at the upper edge. So they are if they come where a foe stands,
/// and none is up there. They stay there until they go, since words that keep moving are hard to read.
/// </summary>
public sealed class NotePlace : Component
{
    /// <summary>How far below that edge: under the life of a boss.</summary>
    public float depth = 280;

    bool _isPlaced;

    protected override void Enabled() => _isPlaced = false;

    protected override void LateUpdate()
    {
        Box words = Object.Need<Box>();
        bool isNew = !_isPlaced;
        if (isNew)
        {
            // Before their first picture, or that would still show them in the wrong place.
            (_isPlaced, words.Shift) = (true, default);
            words.LayoutNow();
        }
        if (words.Shift != default || !CameraController.TryGetInstance(out CameraController? camera))
            return;
        Area lies = words.AreaOnCanvas,
            panel = Object.Parent!.Need<Box>().AreaOnCanvas; // They lie in one.
        Vector2 up = new(panel.Middle.X - lies.Middle.X, panel.Most.Y - depth - lies.Most.Y);
        bool isUnderThumb = camera.Thumb is { } thumb && lies.Touches(thumb),
            isFoughtOver =
                isNew && PartOverRoom.HidesFoe(lies) && !PartOverRoom.HidesFoe(new(lies.Least + up, lies.Size));
        // In a wide window the upper edge beside the room belongs to the purse.
        if (isUnderThumb || !WhenWide.IsWide(Game.Screens) && (isFoughtOver || PartOverRoom.HidesAltar(lies)))
            words.Shift = up;
    }
}
