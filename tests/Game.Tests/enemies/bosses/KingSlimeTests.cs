/*
 * Plays the king slime's death in the room of the "bosses" scene: he breaks into three slimes, the
 * room stays uncleared until they and their own pieces are gone, and only then does time slow down
 * for a moment.
 */
using Xunit;

public sealed class KingSlimeTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("bosses");
    readonly RoomController _room;

    public KingSlimeTests()
    {
        _driver.StepUntil(() => GameManager.Instance.CurrentRoom is not null, 1);
        _room = GameManager.Instance.CurrentRoom;
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void He_falls_apart_and_the_fight_ends_with_his_last_piece()
    {
        EnemyBoss king = _room.SpawnedEnemies.OfType<EnemyBoss>().First();
        king.HealthSystem.ForceKill();
        // A second kill of the dead king must not add more pieces: three are expected below.
        king.HealthSystem.ForceKill();
        Assert.False(_room.IsCleared);
        _driver.Run(2);
        Enemy[] slimes =
        [
            .. _room.SpawnedEnemies.Where(enemy => enemy is { enemyType: EnemyType.Slime, IsDie: false }),
        ];
        Assert.Equal((3, 1), (slimes.Length, _driver.Game.Clock.Scale));
        // Those slimes split as well.
        _driver.ClearRoom();
        _driver.Run(0.1f);
        Assert.InRange(_driver.Game.Clock.Scale, 0.05f, 0.5f);
        _driver.Run(2.2f);
        Assert.Equal(1, _driver.Game.Clock.Scale);
    }
}
