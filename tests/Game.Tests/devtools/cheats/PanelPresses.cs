using System.Numerics;
using Engine;

/// <summary>
/// Presses on the developer panel as a tester does: it is opened, and turned until the button is in sight.
/// </summary>
static class PanelPresses
{
    const float NotchesAtOnce = 3;

    public static void PressInPanel(this GameDriver driver, Key page, string text, params object?[] values)
    {
        if (!CheatManager.IsAnyPanelOpen)
            driver.Press(page);
        driver.Click(driver.FindInPanel(text, values));
    }

    /// <summary>One of the amounts beside a label.</summary>
    public static void GiveInPanel(this GameDriver driver, CheatCategory page, string label, int amount)
    {
        CheatManager.Instance.SetActiveCategory(page);
        float row = driver.PlaceOf(driver.FindInPanel("cheat.name", label)).Y;
        driver.Click(
            driver
                .CellsOfPanel()
                .Find(cell => cell.label.Value == $"+{amount:N0}" && MathF.Abs(driver.PlaceOf(cell).Y - row) < 30)
                ?? throw new InvalidOperationException($"Beside {label} is no +{amount}.")
        );
    }

    /// <summary>All that can be pressed on the open page, also what lies out of sight.</summary>
    public static List<PanelCell> CellsOfPanel(this GameDriver driver)
    {
        var cells = new List<PanelCell>();
        driver.Find<CheatScreen>().page.Object.GetAllInChildren(cells);
        return cells;
    }

    /// <summary>What the panel says at its foot.</summary>
    public static string StatusOfPanel(this GameDriver driver) =>
        driver.Find<CheatScreen>(alsoInactive: true).status.Value;

    /// <summary>The cell with that text. All of it is in sight, so that a press in its middle meets it.</summary>
    public static PanelCell FindInPanel(this GameDriver driver, string text, params object?[] values)
    {
        string wanted = Game.Of<Texts>().Format(text, values);
        CheatPanel page = driver.Find<CheatScreen>().page;
        page.scroll.MoveTo(Vector2.Zero);
        for (float before = -1; ; driver.Scroll(page, -NotchesAtOnce))
        {
            driver.Run(0.1f);
            if (driver.CellsOfPanel().Find(cell => Read(cell) == wanted && IsWhole(cell, page)) is { } found)
                return found;
            if (page.scroll.content.Shift.Y == before)
                throw new InvalidOperationException($"No \"{wanted}\" is on the page.");
            before = page.scroll.content.Shift.Y;
        }
    }

    /// <summary>Long names may break between their words.</summary>
    static string Read(PanelCell cell) => cell.label.Value.Replace("\u200B", "", StringComparison.Ordinal);

    static bool IsWhole(PanelCell cell, CheatPanel page)
    {
        Area seen = cell.Object.Get<Box>().AreaOnCanvas,
            window = page.Object.Get<Box>().AreaOnCanvas;
        return seen.Least.Y >= window.Least.Y && seen.Most.Y <= window.Most.Y;
    }
}
