using Engine;

/// <summary>
/// A part of the HUD that lies over a corner of the room. When the hero comes near, the camera moves that corner out
/// from under it. If it still hides an altar that waits for him, it turns transparent.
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
        // While the altar shines through, a click there is meant for it.
        group.letsThrough = HidesAltar(corner);
        group.alpha = Math.Clamp(group.alpha + (group.letsThrough ? -change : change), least, 1);
    }

    static void MakeRoom(Area? corner)
    {
        if (CameraController.TryGetInstance(out CameraController? camera))
            camera.Corner = corner;
    }

    static bool HidesAltar(in Area corner) =>
        GameManager.Instance.ActivePlayer?.exitDirectionGuide.blessingPointer.Target is { } altar
        // Where there is a hero, there is a camera.
        && corner.Contains(altar.Game.Drawing.Camera!.ToCanvas(altar.Position));
}
