/*
 * Three rounds in one game: Digit5 opens the board, a blessing is dragged from its source slot to
 * slot 4, and the confirm button lets the lines burst. Between opening and dragging the board
 * rests for 600 steps. ShownGame takes the times, and the result is printed as JSON. No limit is
 * checked, so the trial returns 0 however slow the board was.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// How long the board takes to open, what the longest step costs when a blessing completes four lines at once, and what
/// it allocates at rest.
/// </summary>
static class BoardTimes
{
    const int RestingSteps = 600;

    [Trial(
        "--board",
        "measures how long the board takes to open and four lines to burst, and what it allocates at rest"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("board");
        driver.StepUntil(() => GameManager.Instance.ActivePlayer is not null, 5);
        driver.Run(1);
        var shown = new ShownGame(driver);
        var openings = new List<double>();
        var bursts = new List<double>();
        // Overwritten in each round, so the figure printed is that of the third.
        long resting = 0;
        for (int round = 0; round < 3; round++)
        {
            driver.Press(Key.Digit5);
            openings.Add(shown.Run(1.6f));
            BlessBingoPopup view = Popups.Get<BlessBingoPopup>();
            driver.Run(0.6f);
            long before = GC.GetAllocatedBytesForCurrentThread();
            for (int step = 0; step < RestingSteps; step++)
                shown.Step();
            resting = GC.GetAllocatedBytesForCurrentThread() - before;
            // On a board of three by three, index 4 is the middle: one row, one column and both
            // diagonals.
            driver.Drag(view.SourceBlessSlot, view.CurrentBoard.slots[4]);
            driver.Run(0.4f);
            bursts.Add(shown.Run(1.5f, view.ConfirmButton.Press));
            driver.Run(0.5f);
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    openMilliseconds = openings,
                    fourLinesMilliseconds = bursts,
                    bytesAtRest = resting,
                    restingSteps = RestingSteps,
                }
            )
        );
        return 0;
    }
}
