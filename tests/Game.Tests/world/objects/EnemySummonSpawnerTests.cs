/*
 * Checks a summoning mark that lets a slime out onto its cell after a while and holds its room
 * open until then. The constructor sets the scene for all tests: a hero beside the mark, and an
 * active combat room with one enemy. The tests then let the mark finish, have the hero step on it,
 * block its cell, or leave the room.
 */
using Engine;
using Xunit;

public sealed class EnemySummonSpawnerTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly Player _hero;
    readonly RoomController _room;
    readonly Enemy _last;
    readonly EnemySummonSpawner _mark;

    public EnemySummonSpawnerTests()
    {
        _hero = _driver.Put<Player>("warrior", 4, 4);
        _room = _driver.MakeRoom(RoomType.Combat);
        _driver.Find<GameManager>().CurrentRoom = _room;
        _room.RegisterSpawnedEnemy(_last = _driver.Put<Enemy>("panic", 0, 0), countTowardsClear: true);
        _room.ActivateRoom();
        // Placed last, so the mark meets a room that is already current, active and not yet
        // cleared.
        _mark = _driver.Put<EnemySummonSpawner>("summoning-mark", 5, 4);
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_slime_steps_out_of_it_and_the_room_waits_for_both()
    {
        Die(_last);
        // The enemy was the last one counted, so what still holds the room is the mark.
        Assert.False(_room.IsCleared);
        _driver.StepUntil(() => _driver[5, 4].GridEntity is Enemy, maxSeconds: 3);
        Enemy slime = (Enemy)_driver[5, 4].GridEntity;
        Assert.Equal(
            (EnemyType.Slime, true, false, false),
            (slime.enemyType, slime.isSummonedEnemy, _room.IsCleared, _mark.IsActive)
        );
        // Smaller slimes come out of a felled one.
        _driver.ClearRoom();
    }

    [Fact]
    public void Whoever_treads_on_it_puts_it_out()
    {
        Die(_last);
        // The hero stands at (4, 4), so one step right takes him onto the mark before the slime is
        // out.
        _driver.Press(Key.D);
        _driver.StepUntil(() => !_mark.IsActive, maxSeconds: 1.5f);
        _driver.Run(2);
        Assert.Equal((true, _driver[5, 4], false), (_room.IsCleared, _hero.ThisGrid, _driver[5, 4].HasCovers));
    }

    [Fact]
    public void It_comes_to_nothing_when_its_cell_is_taken_or_the_room_is_left()
    {
        // A reservation alone is enough to stop the summoning, even with nobody standing on the
        // cell.
        Assert.True(_driver[5, 4].Reserve(_last));
        _driver.StepUntil(() => !_mark.IsActive, maxSeconds: 3);
        Assert.False(_driver[5, 4].HasMainObject());
        EnemySummonSpawner next = _driver.Put<EnemySummonSpawner>("summoning-mark", 6, 6);
        _room.DeactivateRoom();
        _driver.Run(3);
        // Once the room is left, the mark neither summons later nor stays behind as a cover on its
        // cell.
        Assert.Equal(
            (false, false, false, false),
            (next.IsActive, _driver[6, 6].HasCovers, _driver[6, 6].HasMainObject(), _room.HasLivingEnemies)
        );
    }

    static void Die(Enemy enemy) => enemy.HealthSystem.ForceKill();
}
