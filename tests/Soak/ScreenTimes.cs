using System.Diagnostics;
using System.Text.Json;
using Engine;

/// <summary>
/// How long the game stands still when a screen is opened for the first time, and when a list of 2,000 rows is.
/// </summary>
static class ScreenTimes
{
    const int RowCount = 2000,
        StepsUntilOpen = 60;

    static readonly SpriteList _sprites = new();

    [Trial("--screens", "measures how long popups and a long list keep the game waiting when they are first opened")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("dim");
        driver.Run(1);
        Draw(driver);
        string[] names = [.. Enumerable.Range(0, RowCount).Select(i => $"Record {i}")];
        (double listMilliseconds, int listSprites) = Open(driver, "list", list =>
            list.Get<Rows>().Show(names, (RowContent row, string name) => row.title.Value = name)
        );

        var screens = new List<(string Name, double Milliseconds)>();
        foreach (
            string name in driver
                .Content.All<Template>()
                .Where(one => one.Make().Object.Get<Box>()?.fill == new Edges(0, 0, 0, 0))
                .Select(one => one.Name)
                .ToList()
        )
            screens.Add((name, Open(driver, name, screen => screen.Get<PopupUI>()?.Open()).Milliseconds));
        screens.Sort((one, other) => other.Milliseconds.CompareTo(one.Milliseconds));
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    rows = RowCount,
                    listMilliseconds = Math.Round(listMilliseconds, 1),
                    listSprites,
                    screens = screens.Count,
                    slowest = screens
                        .Take(5)
                        .ToDictionary(screen => screen.Name, screen => Math.Round(screen.Milliseconds, 1)),
                }
            )
        );
        return 0;
    }

    /// <summary>
    /// What the longest of its first steps takes, with the picture, and the most sprites in one of them.
    /// </summary>
    static (double Milliseconds, int Sprites) Open(GameDriver driver, string template, Action<SceneObject> show)
    {
        var canvas = new SceneObject("Canvas");
        canvas.Add(new Box { fill = new(0, 0, 0, 0) });
        canvas.Add(new Canvas());
        (double longest, int sprites) = (0, 0);
        for (int step = 0; step < StepsUntilOpen; step++)
        {
            long start = Stopwatch.GetTimestamp();
            if (step == 0)
                show(driver.Content.Get<Template>(template).Copy(canvas));
            driver.Step();
            Draw(driver);
            longest = Math.Max(longest, Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            sprites = Math.Max(sprites, _sprites.Sprites.Length);
        }
        canvas.Destroy();
        driver.Step();
        return (longest, sprites);
    }

    static void Draw(GameDriver driver)
    {
        _sprites.Clear();
        driver.Game.Screens.Draw(_sprites);
    }
}
