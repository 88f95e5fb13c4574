using System.Runtime.CompilerServices;
using Engine;
using Xunit;

public sealed class GameSceneTests
{
    [Fact]
    public void The_game_runs_with_one_controller_however_often_its_scene_is_loaded()
    {
        using var driver = GameDriver.Start("1.Game");
        for (int visit = 0; visit < 3; visit++)
        {
            List<GameManager> controllers = [];
            driver.Game.Tree.Root.GetAllInChildren(controllers, alsoInactive: true);
            Assert.Same(GameManager.Instance, Assert.Single(controllers));

            driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
            driver.Find<StageManager>().LayCamp();
            driver.Run(0.5f);
            Assert.Equal(RoomType.Lobby, StageManager.Instance?.GetRoom(1)?.roomType);
            Assert.NotNull(GridRepository.Instance?.GetGridAt(120, 40));
            driver.Game.Scenes.Load("1.Game");
            driver.Run(0.5f);
        }
    }

    [Theory]
    [InlineData("1.Game")]
    [InlineData("playground")]
    public void A_scene_that_was_left_leaves_the_memory_too(string scene)
    {
        using var driver = GameDriver.Start(scene);
        WeakReference left = Leave(driver, scene);
        for (int tries = 0; tries < 5 && left.IsAlive; tries++)
        {
            driver.Run(1);
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        Assert.False(left.IsAlive);
    }

    /// <summary>On its own, or the test itself would hold the scene.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static WeakReference Leave(GameDriver driver, string scene)
    {
        driver.Run(1);
        var left = new WeakReference(driver.Find<GameManager>());
        driver.Game.Scenes.Load(scene);
        driver.Run(1);
        return left;
    }
}
