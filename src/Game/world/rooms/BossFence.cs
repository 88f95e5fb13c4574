/*
 * Lays one cover object on each cell of a boss's place, on the grid and in the room's register,
 * and keeps them in a list so that opening can undo it all.
 */
using Engine;

/// <summary>Keeps the cells free on which a boss will appear: all of them, or none if one is missing.</summary>
sealed class BossFence(RoomController room)
{
    readonly List<PendingBossSpawnGridCover> _covers = [];

    public void Close(Footprint place, string boss)
    {
        foreach (Vector2Int at in place)
            if (!TryCover(at))
            {
                // Covers laid before the gap was found are already in the list, so opening takes
                // them back.
                Log.Error($"[RoomController] The place of {boss} can't be fenced off: there is no cell at {at}.");
                Open();
                return;
            }
    }

    /// <summary>
    /// Does nothing while the list is empty, so it can be called repeatedly.
    /// </summary>
    public void Open()
    {
        foreach (PendingBossSpawnGridCover cover in _covers)
        {
            room.UnregisterGridCover(cover);
            cover.GridClear();
            cover.Object.Destroy();
        }
        _covers.Clear();
    }

    bool TryCover(Vector2Int at)
    {
        // Checked before anything is made, so a missing cell leaves nothing to undo.
        if (GridRepository.Instance.GetGridAt(at) is not { } cell)
            return false;
        var cover = new PendingBossSpawnGridCover();
        new SceneObject(nameof(PendingBossSpawnGridCover), room.Object) { Position = new(at.x, at.y) }.Add(cover);
        cover.Initialize(cell);
        _covers.Add(cover);
        room.RegisterGridCover(cover);
        return true;
    }
}
