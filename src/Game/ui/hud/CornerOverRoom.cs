using Engine;

/// <summary>
/// Lies over a corner of the room. The camera shows that corner above it when the hero comes near, and from afar an
/// altar that still waits for him shines through.
/// </summary>
public sealed class CornerOverRoom : Component
{
    public required Group group;
    public float least = 0.3f,
        perSecond = 4;

    protected override void Disabled() => MakeRoom(null);

    protected override void LateUpdate()
    {
        Box box = Object.Need<Box>();
        Area corner = box.AreaOnCanvas;
        MakeRoom(corner);
        float change = Object.Delta * perSecond;
        // A click there is meant for the altar.
        group.letsThrough = HidesAltar(corner);
        group.alpha = Math.Clamp(group.alpha + (group.letsThrough ? -change : change), least, 1);
    }

    static void MakeRoom(Area? corner)
    {
        if (CameraController.TryGetInstance(out CameraController? camera))
            camera.Corner = corner;
    }

    static bool HidesAltar(in Area corner) =>
        GameManager.Instance.ActivePlayer?.exitDirectionGuide?.blessingPointer.Target is { } altar
        && altar.Game.Drawing.Camera is { } camera
        && corner.Contains(camera.ToCanvas(altar.Position));
}
