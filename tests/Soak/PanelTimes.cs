using System.Text.Json;
using Engine;

/// <summary>What the developer panel costs: its first opening, each page with its picture, a swing through all of it, and the game while it is closed.</summary>
static class PanelTimes
{
    const float NotchesPerTurn = -4;
    const int StepsBetween = 6, Rounds = 10;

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
        (double closed, double gone) = (double.MaxValue, double.MaxValue);
        for (int round = 0; round < Rounds; round++)
        {
            panel.Object.IsOn = true;
            closed = Math.Min(closed, StepMicroseconds(driver.Game));
            panel.Object.IsOn = false;
            gone = Math.Min(gone, StepMicroseconds(driver.Game));
        }
        Console.WriteLine(JsonSerializer.Serialize(new { firstOpenMilliseconds = Math.Round(first, 1), pages, stepMicroseconds = new { whileClosed = Math.Round(closed, 2), withoutIt = Math.Round(gone, 2) } }));
        return 0;
    }

    static double StepMicroseconds(Game game)
    {
        const int Steps = 20_000;
        double start = WorkTime.Milliseconds;
        for (int step = 0; step < Steps; step++) game.Step();
        return (WorkTime.Milliseconds - start) * 1000 / Steps;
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
