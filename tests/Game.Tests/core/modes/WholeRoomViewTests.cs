/*
 * Checks that the camera shows a puzzle room whole in windows of different shapes, and finds the
 * right height again after a zoom. The constructor does without a server: it starts a bare scene
 * and puts the mode, the room and the state into the managers by hand. Show then sets the room's
 * size and the window and lets the camera settle, and only after that do the tests read it.
 */
using Engine;
using Xunit;

public sealed class WholeRoomViewTests : IDisposable
{
    const float UsualHeight = 11.5f;

    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly CameraController _eye;
    readonly Camera _camera;

    public WholeRoomViewTests()
    {
        (_eye, _camera) = (_driver.Find<CameraController>(), _driver.Find<Camera>());
        (_camera.heightInCells, _camera.leastShape) = (UsualHeight, 0.8f);
        SaveLoadDataManager.Instance.Progress.gameMode = GameModeType.Sokoban;
        GameManager.Instance.CurrentRoom = _driver.MakeRoom(RoomType.Sokoban);
        GameManager.Instance.SetState(GameManager.GameState.InRun);
    }

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_puzzle_is_seen_whole_also_in_a_window_that_changes_its_shape()
    {
        const float RowsBesideRoom = 3.4f;
        // With 9.2 rows at least 12.6 must be seen, with 11.2 rows 14.6, less 0.01 for rounding.
        // The wide window comes back last, so that nothing of the narrow one may stick.
        foreach (float rows in new[] { 9.2f, 11.2f })
        foreach ((int width, int height) in new[] { (1280, 720), (540, 960), (1280, 720) })
        {
            Show(rows, width, height);
            Assert.InRange(_camera.Seen.Y, rows + RowsBesideRoom - 0.01f, 20);
        }
    }

    [Fact]
    public void After_a_closer_look_the_whole_room_is_seen_again_and_in_the_camp_as_much_as_usual()
    {
        Show(rows: 11.2f, 1280, 720);
        float whole = _camera.heightInCells;
        _eye.ZoomTo(2, 0.1f);
        _driver.Run(0.3f);
        // A zoom counts from the usual height, not from that of the whole room: 11.5 / 2 = 5.75.
        Assert.Equal(UsualHeight / 2, _camera.heightInCells);
        _eye.RestoreZoom(0.1f);
        _driver.Run(0.3f);
        Assert.Equal(whole, _camera.heightInCells);

        _eye.ZoomTo(2, 0.1f);
        _driver.Run(0.3f);
        // The way back takes 0.5 seconds, so the state changes before it has begun to move. It
        // must end at the usual height and not at that of the room he has left.
        _eye.RestoreZoom(0.5f);
        GameManager.Instance.SetState(GameManager.GameState.Camp);
        _driver.Run(1);
        Assert.Equal(UsualHeight, _camera.heightInCells);
    }

    /// <summary>Shows a room of so many rows in a window of that size, and waits until the camera rests.</summary>
    void Show(float rows, int width, int height)
    {
        _eye.Stage = new(new(-0.5f), new(7, rows));
        CanvasFit fit = new(width, height);
        _driver.Game.Screens.Window = fit.Window;
        // A fixed number of steps instead of a condition: a camera that doesn't come to rest fails
        // in the test's own comparison.
        for (int step = 0; step < 360; step++)
        {
            _driver.Step();
            _camera.View(fit);
        }
    }
}
