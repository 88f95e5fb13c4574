using System.Text.Json;
using Engine;

/// <summary>What the longest step costs while karma cards are offered, seen and taken: the first time, and later ones.</summary>
static class CardTimes
{
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("cards");
        driver.StepUntil(() => GameManager.Instance?.ActivePlayer is not null, 5);
        driver.Run(1);
        var first = new List<double>();
        var opening = new List<double>();
        var taking = new List<double>();
        for (int round = 0; round < 4; round++)
        {
            driver.KeyDown(Key.C);
            first.Add(BoardTimes.LongestUntil(driver, 0.01f));
            opening.Add(BoardTimes.LongestUntil(driver, 2.5f));
            driver.KeyUp(Key.C);
            taking.Add(BoardTimes.LongestUntil(driver, 1, Popups.Get<KarmaSelectUI>().selectButton.Press));
        }
        Console.WriteLine(JsonSerializer.Serialize(new { firstStepsMilliseconds = BoardTimes.Rounded(first), openingMilliseconds = BoardTimes.Rounded(opening), takingMilliseconds = BoardTimes.Rounded(taking) }));
        return 0;
    }
}
