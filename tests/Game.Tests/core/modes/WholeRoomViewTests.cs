using Engine;
using Xunit;

public sealed class WholeRoomViewTests
{
    [Fact]
    public void A_puzzle_is_seen_whole_also_in_a_window_that_changes_its_shape()
    {
        const float UsualHeight = 11.5f,
            RowsBesideRoom = 3.4f;
        using GameDriver driver = GameDriver.Start("ground");
        CameraController eye = driver.Find<CameraController>();
        Camera camera = driver.Find<Camera>();
        camera.heightInCells = UsualHeight;
        camera.leastShape = 0.8f;
        GameManager game = GameManager.Instance;
        game.CurrentRoom = driver.MakeRoom(RoomType.Sokoban);
        game.SetState(GameManager.GameState.InRun);
        foreach (float rows in new[] { 9.2f, 11.2f })
        {
            eye.Stage = new(new(-0.5f), new(7, rows));
            foreach ((int width, int height) in new[] { (1280, 720), (540, 960), (1280, 720) })
            {
                CanvasFit fit = new(width, height);
                driver.Game.Screens.Window = fit.Window;
                for (int step = 0; step < 360; step++)
                {
                    driver.Step();
                    camera.View(fit);
                }
                Assert.InRange(camera.Seen.Y, rows + RowsBesideRoom - 0.01f, 20);
            }
        }
        // Whoever comes nearer for a moment isn't disturbed, and sees the whole room again afterwards.
        float whole = camera.heightInCells;
        eye.ZoomTo(2, 0.1f);
        driver.Run(0.3f);
        Assert.Equal(UsualHeight / 2, camera.heightInCells);
        eye.RestoreZoom(0.1f);
        driver.Run(0.3f);
        Assert.Equal(whole, camera.heightInCells);
        eye.ZoomTo(2, 0.1f);
        driver.Run(0.3f);
        eye.RestoreZoom(0.5f);
        game.SetState(GameManager.GameState.Camp);
        driver.Run(1);
        Assert.Equal(UsualHeight, camera.heightInCells);
    }
}
