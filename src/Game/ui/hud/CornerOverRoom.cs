using Engine;

/// <summary>
/// The part of the HUD in a lower corner. When the hero comes near, the camera moves the room's corner out from under
/// it.
/// </summary>
public sealed class CornerOverRoom : PartOverRoom
{
    protected override void Disabled() => MakeRoom(null);

    protected override void LateUpdate()
    {
        MakeRoom(Part);
        base.LateUpdate();
    }

    static void MakeRoom(Area? corner)
    {
        if (CameraController.TryGetInstance(out CameraController? camera))
            camera.Corner = corner;
    }
}
