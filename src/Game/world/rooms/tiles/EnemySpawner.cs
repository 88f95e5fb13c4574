using Engine;

/// <summary>Marks a place for one of the stage's enemies.</summary>
public sealed class EnemySpawner : Component, ITileMark
{
    public void Place(Grid cell, RoomController room)
    {
        if (FoeChoice.Pick("enemy_pick", cell, room) is { } enemy)
            FoeChoice.Expect(enemy, "enemy", cell, room);
    }
}
