using System.Text.Json;
using Engine;

/// <summary>How long the board takes to open, what the longest step costs when a blessing completes four lines at once, and what it allocates at rest.</summary>
static class BoardTimes
{
    const int RestingSteps = 600;

    static readonly SpriteList _sprites = new();

    [Trial("--board", "measures how long the board takes to open and four lines to burst, and what it allocates at rest")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("board");
        driver.StepUntil(() => GameManager.Instance?.ActivePlayer is not null, 5);
        driver.Run(1);
        var openings = new List<double>();
        var bursts = new List<double>();
        long resting = 0;
        for (int round = 0; round < 3; round++)
        {
            driver.Press(Key.Digit5);
            openings.Add(LongestUntil(driver, 1.6f));
            BlessBingoPopup view = Popups.Get<BlessBingoPopup>();
            driver.Run(0.6f);
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int step = 0; step < RestingSteps; step++) Step(driver);
            resting = GC.GetAllocatedBytesForCurrentThread() - before;
            driver.Drag(view.SourceBlessSlot, view.CurrentBoard.slots[4]);
            driver.Run(0.4f);
            bursts.Add(LongestUntil(driver, 1.5f, view.ConfirmButton.Press));
            driver.Run(0.5f);
        }
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = Rounded(openings), fourLinesMilliseconds = Rounded(bursts), bytesAtRest = resting, restingSteps = RestingSteps }));
        return 0;
    }

    internal static double[] Rounded(List<double> milliseconds) => [.. milliseconds.Select(time => Math.Round(time, 1))];

    /// <param name="first">Counted with the first step.</param>
    internal static double LongestUntil(GameDriver driver, float seconds, Action? first = null)
    {
        double longest = 0;
        for (int step = 0; step < seconds * Clock.StepsPerSecond; step++)
        {
            double start = WorkTime.Milliseconds;
            if (step == 0) first?.Invoke();
            Step(driver);
            longest = Math.Max(longest, WorkTime.Milliseconds - start);
        }
        return longest;
    }

    static void Step(GameDriver driver)
    {
        driver.Step();
        _sprites.Clear();
        driver.Game.Screens.Draw(_sprites);
    }
}
