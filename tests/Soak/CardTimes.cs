using System.Text.Json;

/// <summary>What the longest step costs when karma levels are reached in the middle of a fight, while their cards are seen, and when one is taken: the first time, and later ones.</summary>
static class CardTimes
{
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("stage");
        driver.StepUntil(() => GameManager.Instance is { onTransition: false, ActivePlayer: not null }, 20);
        driver.Run(3);
        var opening = new List<double>();
        var seen = new List<double>();
        var taking = new List<double>();
        for (int round = 0; round < 4; round++)
        {
            KarmaManager karma = driver.Find<KarmaManager>();
            opening.Add(BoardTimes.LongestUntil(driver, 0.1f, () => karma.AddKarmaProgress(karma.Gauge.NeededAt(karma.Gauge.Level), save: true, emitEvent: true)));
            seen.Add(BoardTimes.LongestUntil(driver, 2.5f));
            taking.Add(BoardTimes.LongestUntil(driver, 1, Popups.Get<KarmaSelectUI>().selectButton.Press));
        }
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = BoardTimes.Rounded(opening), seenMilliseconds = BoardTimes.Rounded(seen), takeMilliseconds = BoardTimes.Rounded(taking) }));
        return 0;
    }
}
