using Engine;

/// <summary>The bridge that leads the hero to the boss of a raid. It falls when the boss appears.</summary>
sealed class RaidBridge(RoomController room, RoomThings things)
{
    /// <summary>Lays the planks, unless the room's plan has a bridge of its own.</summary>
    public void Lay(Vector2Int start, Vector2Int way, int length)
    {
        if (things.Tiles.Any(tile => tile is SecretFloorTile))
            return;
        // A player who has signed out on the way here has no raid any more.
        if (BorderBlockadeService.Instance.PendingRun?.config?.disappearBridgePrefab is not { } plank)
            return;
        for (int step = 1; step <= length; step++)
            if (GridRepository.Instance.GetGridAt(start + way * step) is { } cell)
                Replace(cell, plank);
    }

    /// <param name="heroCell">Where the hero stands. The plank there stays.</param>
    public void Fall(Grid heroCell)
    {
        foreach (GridTile tile in things.Tiles)
            if (tile is SecretFloorTile plank && plank.ThisGrid != heroCell)
                plank.CollapseForBossIntro();
    }

    void Replace(Grid cell, Template plank)
    {
        if (cell.GridTile is { } floor)
        {
            things.Tiles.Remove(floor);
            floor.GridClear();
            floor.Object.Destroy();
        }
        SceneObject made = plank.Copy(room.Object);
        made.Position = new(cell.x, cell.y);
        SecretFloorTile tile = made.Need<SecretFloorTile>();
        tile.Initialize(cell);
        room.RegisterGridTile(tile);
    }
}
