using Engine;
using Xunit;

public sealed class SeeThroughTests
{
    [Fact]
    public void A_giant_is_seen_through_only_while_the_hero_stands_behind_it()
    {
        using var driver = GameDriver.Start("playground");
        Player hero = driver.Find<Player>();
        EnemyBoss giant = driver.Find<EnemyBoss>();
        Stand(1);
        Assert.Equal(0.5f, giant.Renderer!.dye.A); // Every enemy is seen.
        Stand(-1);
        Assert.Equal(1, giant.Renderer.dye.A);

        void Stand(int rowsBehind)
        {
            hero.TeleportToGrid(GridRepository.Instance!.GetGridAt(giant.ThisGrid!.pos + new Vector2Int(0, rowsBehind))); // Both stand in a room.
            driver.Run(0.3f);
        }
    }
}
