/// <summary>An empty room for one boss, and for what he brings with him.</summary>
public abstract class BossGround : IDisposable
{
    protected BossGround() => Room = Driver.EnterRoom();

    protected GameDriver Driver { get; } = GameDriver.Start("ground");
    protected RoomController Room { get; }

    public void Dispose()
    {
        Driver.Dispose();
        GC.SuppressFinalize(this);
    }

    /// <summary>An enemy that has to fall before the room is clear.</summary>
    protected T Put<T>(string kind, int x, int y)
        where T : Enemy
    {
        T enemy = Driver.Put<T>(kind, x, y);
        Room.RegisterSpawnedEnemy(enemy, countTowardsClear: true);
        return enemy;
    }
}
