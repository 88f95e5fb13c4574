using System.Text.Json;
using Engine;

/// <summary>
/// What the longest step costs when karma levels are reached in the middle of a fight, while their cards are seen, and
/// when one is taken: the first time, and later ones.
/// </summary>
static class CardTimes
{
    [Trial("--cards", "measures how long the choice of karma cards takes to open, and what its longest step costs")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("stage");
        driver.StepUntil(() => GameManager.Instance is { onTransition: false, ActivePlayer: not null }, 20);
        driver.Run(2);
        // Until the HUD was drawn, as it is in a fight.
        var shown = new ShownGame(driver);
        shown.Run();
        var opening = new List<double>();
        var seen = new List<double>();
        var taking = new List<double>();
        for (int round = 0; round < 4; round++)
        {
            driver.KeyDown(Key.C);
            opening.Add(shown.Run(0.1f));
            driver.KeyUp(Key.C);
            seen.Add(shown.Run(2.5f));
            taking.Add(shown.Run(1, Popups.Get<KarmaSelectUI>().selectButton.Press));
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    openMilliseconds = opening,
                    seenMilliseconds = seen,
                    takeMilliseconds = taking,
                }
            )
        );
        return 0;
    }
}
