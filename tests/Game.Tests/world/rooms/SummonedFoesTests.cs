using Xunit;

public sealed class SummonedFoesTests
{
    /// <summary>Even a large boss finds a place in a room that is cleared.</summary>
    [Fact]
    public void Everybody_can_be_called_into_a_room()
    {
        using GameDriver driver = GameDriver.Start("stage");
        driver.StepUntil(() => GameManager.Instance is { CurrentRoomPhase: not GameManager.RoomPhase.None }, 5);
        RoomController room = GameManager.Instance.CurrentRoom;
        EnemyDatabase known = DataManager.Instance.EnemyDB;
        foreach (EnemyData entry in known.enemies.Concat(known.bosses))
        {
            room.KillAllEnemies();
            driver.Run(1.5f);
            // Who is still being introduced can't be hurt, and all of them together fill the room.
            driver.PutAwayEnemies();
            GameManager.Instance.ActivePlayer.HealthSystem.ApplyImmortal(99);
            Assert.True(room.SpawnEnemyAtRandom(entry.enemyType), $"{entry} did not come.");
            Assert.Contains(room.SpawnedEnemies, enemy => enemy.enemyType == entry.enemyType && !enemy.IsDie);
            driver.Run(1.5f);
        }
    }
}
