/*
 * Times the developer panel in a running stage: its first opening, then each page opened from a
 * closed panel and scrolled to its end. Take measures one action together with the layout and the
 * drawing after it. MeasureClosed starts a second game in a quiet room and compares bare steps
 * with the closed panel's parts switched on and off. The numbers are printed as JSON and not
 * judged, so the result is 0 whatever they are.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// What the developer panel costs: its first opening, each page with its picture, a swing through all of it, and the
/// game while it is closed.
/// </summary>
static class PanelTimes
{
    const float NotchesPerTurn = -4;
    /// <summary>
    /// Each turn of the wheel gives seven samples: the turn itself and the six steps after it.
    /// </summary>
    const int StepsBetween = 6,
        Rounds = 10;

    /// <summary>
    /// One list for all pictures, so its growth isn't paid for in each measurement. Take empties it
    /// before drawing, or the sprites would pile up.
    /// </summary>
    static readonly SpriteList _sprites = new();

    [Trial(
        "--panel",
        "measures how long each page of the developer panel takes to open and to scroll, and the game while it is "
            + "closed"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("stage", isDeveloper: true);
        driver.Run(4);
        // What is on the screen by then has brought the letters.
        Take(driver, driver.Step);
        CheatManager panel = driver.Find<CheatManager>();
        // The longest of them, and nothing of it is made or compiled yet.
        double first = Take(driver, () => panel.SetActiveCategory(CheatCategory.Blessings));
        var pages = new Dictionary<string, object>();
        foreach (CategoryEntry entry in CategoryEntry.All)
        {
            // As whoever presses its key: from a closed panel.
            panel.SetActivePanel(CheatPanelKind.None);
            // Gives the game one step with the panel closed before the next opening is timed.
            driver.Step();
            double opens = Take(driver, () => panel.SetActiveCategory(entry.Category));
            CheatScreen screen = driver.Find<CheatScreen>();
            var steps = new Spread();
            // A page that fits into its window has no range and is not scrolled. The end is taken
            // as reached at 0.999, since the part is a rounded number and need not come to exactly
            // 1.
            while (screen.page.scroll.Part.Y < 0.999f && screen.page.scroll.Range.Y > 0)
            {
                steps.Add(Take(driver, () => driver.Scroll(screen.page, NotchesPerTurn)));
                for (int i = 0; i < StepsBetween; i++)
                    steps.Add(Take(driver, driver.Step));
            }
            pages[$"{entry.Category}"] = new
            {
                openMilliseconds = Math.Round(opens, 1),
                length = (int)screen.page.scroll.content.Size.Y,
                scroll = new
                {
                    median = steps.At(0.5),
                    of99In100 = steps.At(0.99),
                    most = steps.Most,
                },
            };
        }
        (double closed, double gone) = MeasureClosed();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    firstOpenMilliseconds = Math.Round(first, 1),
                    pages,
                    stepMicroseconds = new { whileClosed = Math.Round(closed, 2), withoutIt = Math.Round(gone, 2) },
                }
            )
        );
        return 0;
    }

    /// <summary>In a room where nothing else happens.</summary>
    static (double Closed, double Gone) MeasureClosed()
    {
        using GameDriver driver = GameDriver.Start("ground", isDeveloper: true);
        driver.Put<Player>("warrior", 4, 4);
        CheatManager panel = driver.Find<CheatManager>();
        // Opened once and closed again, so that the parts below are those of a panel that has been
        // in use.
        panel.SetActivePanel(CheatPanelKind.Open);
        driver.Run(1);
        panel.SetActivePanel(CheatPanelKind.None);
        // Only what is still on after closing can cost anything in a step. These parts are
        // switched off to stand for a game without the panel.
        SceneObject[] parts =
        [
            .. panel.Object.Children.Where(part =>
                part.IsOn && part.Name.StartsWith("Cheat", StringComparison.Ordinal)
            ),
        ];
        (double closed, double gone) = (double.MaxValue, double.MaxValue);
        // Both kinds alternate, so warming up and disturbances meet both. The smallest time is
        // kept because other work on the machine can only add to it. The parts must be switched on
        // again, as the round before left them off.
        for (int round = 0; round < Rounds; round++)
        {
            foreach (SceneObject part in parts)
                part.IsOn = true;
            closed = Math.Min(closed, StepMicroseconds(driver.Game));
            foreach (SceneObject part in parts)
                part.IsOn = false;
            gone = Math.Min(gone, StepMicroseconds(driver.Game));
        }
        return (closed, gone);
    }

    /// <summary>
    /// The average over 20,000 steps: 100 milliseconds in all are 5 microseconds a step. Layout and
    /// drawing aren't included, unlike in Take.
    /// </summary>
    static double StepMicroseconds(Game game)
    {
        const int Steps = 20_000;
        double start = WorkTime.Milliseconds;
        for (int step = 0; step < Steps; step++)
            game.Step();
        return (WorkTime.Milliseconds - start) * 1000 / Steps;
    }

    /// <summary>With the picture that follows.</summary>
    static double Take(GameDriver driver, Action what)
    {
        // Layout has to run before Draw, so that the picture shows what the action changed.
        double start = WorkTime.Milliseconds;
        what();
        driver.Game.Screens.Layout();
        _sprites.Clear();
        driver.Game.Screens.Draw(_sprites);
        return WorkTime.Milliseconds - start;
    }
}
