using System.Text.Json;
using Engine;

/// <summary>What the developer panel costs: its first opening, each page with its picture, a swing through all of it, and the game while it is closed.</summary>
static class PanelTimes
{
    const float NotchesPerTurn = -4;
    const int StepsBetween = 6, CalmSeconds = 20;

    static readonly SpriteList _sprites = new();

    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground", isDeveloper: true);
        driver.Put<Player>("warrior", 4, 4);
        driver.Run(1);
        CheatManager panel = driver.Find<CheatManager>();
        double first = Take(driver, panel.OpenCheatHub);
        var pages = new Dictionary<string, object>();
        foreach (CategoryEntry entry in CategoryEntry.All)
        {
            if (panel.PageOf(entry.Category) is null) continue;
            // As whoever presses its key: from a closed panel.
            panel.SetActivePanel(CheatPanelKind.None);
            driver.Step();
            double opens = Take(driver, () => panel.SetActiveCategory(entry.Category));
            CheatScreen screen = driver.Find<CheatScreen>();
            var steps = new Spread();
            while (screen.page.scroll.Part.Y < 0.999f && screen.page.scroll.Range.Y > 0)
            {
                steps.Add(Take(driver, () => driver.Scroll(screen.page, NotchesPerTurn)));
                for (int i = 0; i < StepsBetween; i++) steps.Add(Take(driver, driver.Step));
            }
            pages[$"{entry.Category}"] = new { openMilliseconds = Math.Round(opens, 1), length = (int)screen.page.scroll.content.Size.Y, scroll = new { median = steps.At(0.5), of99In100 = steps.At(0.99), most = steps.Most } };
        }
        panel.SetActivePanel(CheatPanelKind.None);
        StepTimes closed = StepTimes.Measure(driver.Game, CalmSeconds, warmUpSeconds: 5);
        panel.Object.IsOn = false;
        StepTimes gone = StepTimes.Measure(driver.Game, CalmSeconds, warmUpSeconds: 5);
        Console.WriteLine(JsonSerializer.Serialize(new { firstOpenMilliseconds = Math.Round(first, 1), pages, closedStep = new { closed.Median, closed.Bytes }, stepWithoutIt = new { gone.Median, gone.Bytes } }));
        return 0;
    }

    /// <summary>With the picture that follows.</summary>
    static double Take(GameDriver driver, Action what)
    {
        double start = WorkTime.Milliseconds;
        what();
        driver.Game.Screens.Layout();
        _sprites.Clear();
        driver.Game.Screens.Draw(_sprites);
        return WorkTime.Milliseconds - start;
    }
}
