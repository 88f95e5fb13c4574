/*
 * Tests ways between places that do not end as planned. In the first test a newer passage takes
 * over, and the older one must neither build, arrive nor leave its covers up. In the second,
 * building fails after the hero has lost his room, and the game must bring him to the camp.
 */
using Xunit;

public sealed class PassageTests
{
    /// <summary>As when the floor that the hero leaves sends him home.</summary>
    [Fact]
    public void A_way_that_another_one_has_taken_over_does_nothing_more()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SkipsMap = false;
        var game = driver.Find<GameManager>();
        var covers = driver.Find<TransitionCanvasManager>();
        var told = new List<string>();
        // The hold far outlasts the 3.5 seconds that run below, so the older way cannot simply
        // have come to its end.
        Passage.Lead(
            game,
            () => told.Add("built"),
            holdSeconds: 20,
            () => told.Add("arrived"),
            onMap: StageType.Prison
        );
        driver.Run(0.5f);
        // Making a passage is enough to take over from the one under way.
        using var newer = new Passage(game);
        driver.Run(3);
        Assert.Empty(told);
        Assert.False(covers.worldMapUI.Object.IsActive || covers.IsCovered);
        Assert.True(newer.IsUnderWay);
    }

    [Fact]
    public void Whoever_was_left_without_a_room_comes_home()
    {
        using GameDriver driver = GameDriver.Start("stage");
        driver.WaitForRoom();
        var game = driver.Find<GameManager>();
        Passage.Lead(
            game,
            () =>
            {
                // Leaves the stage before it throws, so there is no room to which the hero could
                // return.
                game.Rooms.LeaveStage();
                throw new InvalidOperationException("broken");
            },
            holdSeconds: 0,
            () => Assert.Fail("he has arrived nowhere")
        );
        driver.StepUntil(
            () => game is { onTransition: false, CurrentState: GameManager.GameState.Camp, CurrentRoom.IsAlive: true },
            maxSeconds: 20
        );
        // The failure is logged and does not reach whoever started the passage.
        Assert.NotEmpty(driver.Log.Errors);
        driver.Log.Errors.Clear();
    }
}
