using Engine;

/// <summary>
/// A part of the HUD that lies over a corner of the room. When the hero comes near, the camera moves that corner out
/// from under it. If it still hides an altar that waits for him, or cells to which he may have to get away in a fight,
/// it turns transparent.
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
        // A click there is meant for what shines through.
        group.letsThrough = HidesAltar(corner) || HidesFight(corner);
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

    /// <summary>
    /// Whether it hides a cell on which a click may be a step in a fight, or a way out of the red. A finger steers
    /// elsewhere.
    /// </summary>
    static bool HidesFight(in Area corner)
    {
        if (
            GameManager.Instance is not { CurrentRoom.HasLivingEnemies: true, ActivePlayer.ThisGrid: { } cell }
            || Game.Own<LastHand>().Now == Hand.Finger
            || Game.Current.Drawing.Camera is not { } camera
        )
            return false;
        int steps = Red.LiesOn(cell) ? 2 : 1;
        foreach (Grid near in new CellSquare(cell, steps))
            if (
                near.IsWalkable
                && GridRepository.Instance.GetManhattanDistance(cell, near) <= steps
                && corner.Touches(AreaOf(near, camera))
            )
                return true;
        return false;
    }

    static Area AreaOf(Grid cell, Camera camera) =>
        new(camera.ToCanvas(new(cell.x - 0.5f, cell.y - 0.5f)), new(camera.UnitsPerCell));
}
