/*
 * Opens the developer panel at three window sizes and in two languages, and looks at the text of
 * the list and of the page that belongs to each category entry. Look scrolls one panel from its
 * top to its end and writes down text that was shortened, text that overflows its box and keys
 * that came out untranslated. The test fails once at the end, so a single run names what it found
 * on all pages.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>All pages of the panel, so a new one is tried too.</summary>
public sealed class EveryCheatPageTests
{
    /// <summary>The windows of two phones and a monitor, in canvas units, which are at least 1080 × 1920.</summary>
    [Theory]
    [InlineData(1080, 1920)]
    [InlineData(1080, 2340)]
    [InlineData(3413, 1920)]
    public void No_text_is_cut(float width, float height)
    {
        using var driver = GameDriver.Start("ground", isDeveloper: true);
        driver.Put<Player>("warrior", 4, 4);
        Vector2 window = new(width, height),
            canvas = new(CanvasFit.Width, CanvasFit.Height);
        // The window is centred on the canvas: one that is wider gets a negative corner, and the
        // surplus is split evenly between both sides.
        driver.Game.Screens.Window = new((canvas - window) / 2, window);
        // A set, because steps of the scroll may show the same text twice.
        var mistakes = new HashSet<string>();
        CheatManager panel = CheatManager.Instance;
        foreach (string language in (string[])[Texts.Korean, Texts.English])
        {
            Game.Of<Texts>().Language = language;
            panel.OpenCheatHub();
            driver.Run(0.3f);
            CheatScreen screen = driver.Find<CheatScreen>();
            Look(driver, screen, screen.list, mistakes);
            foreach (CategoryEntry entry in CategoryEntry.All)
            {
                panel.SetActiveCategory(entry.Category);
                Look(driver, screen, screen.page, mistakes);
            }
        }
        Assert.True(mistakes.Count == 0, string.Join("\n", mistakes));
    }

    static void Look(GameDriver driver, CheatScreen screen, CheatPanel panel, HashSet<string> mistakes)
    {
        var texts = new List<Text>();
        // With a range of 1000 the stops are 0, 800 and 1600. A page that cannot scroll is still
        // looked at once.
        for (float at = 0; ; at += 800)
        {
            panel.scroll.MoveTo(new(0, at));
            driver.Step();
            texts.Clear();
            screen.Object.GetAllInChildren(texts);
            // An empty page would have no mistakes and so pass unseen.
            Assert.True(texts.Count > 5, "The page is empty.");
            foreach (Text text in texts)
            {
                Vector2 room = text.Object.Get<Box>().Size,
                    needed = text.SizeIn(room);
                // One unit of tolerance keeps rounding from counting as overflow.
                if (text.IsShortened || needed.X > room.X + 1 || needed.Y > room.Y + 1)
                    mistakes.Add($"{screen.Category}: \"{text.Value}\" needs {needed} and has {room}");
                if (text.Value.StartsWith("cheat.", StringComparison.Ordinal))
                    mistakes.Add($"{screen.Category}: {text.Value} has no text");
            }
            if (at >= panel.scroll.Range.Y)
                return;
        }
    }
}
