using Engine;

/// <summary>Marks the place where the hero begins.</summary>
public sealed class PlayerSpawner : Component, ITileMark
{
    public void Place(Grid cell, RoomController room) =>
        room.PlayerSpawnDatas.Add(new((int)GameManager.Instance.currentPlayerType, cell.vector3Pos, null));
}
