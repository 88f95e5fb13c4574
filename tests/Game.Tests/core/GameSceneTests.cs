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
}
