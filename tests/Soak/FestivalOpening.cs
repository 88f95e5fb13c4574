/*
 * Times the first opening of the festival's entry in a real game and prints the figures as JSON.
 * The order of the steps matters: the game has to be in camp and unpaused before the popup opens,
 * and the challenge tab gets two seconds to settle before its controller is given a status, so
 * that this work falls before the measured opening.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// What the festival's entry costs: the longest of its first steps, with the picture, and what a second at rest leaves
/// behind.
/// </summary>
static class FestivalOpening
{
    [Trial(
        "--festival-times",
        "measures how long the moon festival's entry keeps the game waiting when it is first opened, and what it "
            + "leaves behind while it is open"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        var shown = new ShownGame(driver);
        driver.StepUntil(
            () =>
                driver.Find<GameManager>() is { CurrentState: GameManager.GameState.Camp } game
                && !game.InGamePlayPauseCheck(),
            10
        );
        driver.Manager<SaveLoadDataManager>().Server.highestNormalStageCleared = 9;
        Popups.Open<EventModePopupUI>().controller.ShowChallengeTab();
        shown.Run(2);
        MoonFestivalPopupController festival = driver.Find<MoonFestivalPopupController>();
        festival.BindStatus(
            new()
            {
                eventId = "moon",
                active = true,
                minigameEnabled = true,
                minigameRewardsAvailable = true,
                minigameRemaining = 1200,
            },
            0
        );
        double open = shown.Run(first: festival.OpenEntry);
        shown.Run(5);
        long atRest = shown.BytesASecond();
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = open, bytesASecondAtRest = atRest }));
        // Only the opening time decides: 29.9 passes and 30 doesn't. What is left behind at rest
        // is just printed.
        return open < 30 ? 0 : 1;
    }
}
