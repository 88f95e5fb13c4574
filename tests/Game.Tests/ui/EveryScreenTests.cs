/*
 * Puts each screen alone on a ScreenStage and gathers what is wrong with it: texts that don't fit,
 * parts left behind by a new window, buttons that nobody hears, objects that stay after closing.
 * Tests collect all mistakes before they fail, so one run names every screen in need of work.
 * AssertNoScreenHas does this on several threads for checks that can be told as a function of one
 * stage. A stage belongs to the thread that made it, and only the shared list of mistakes is
 * locked.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>All screens there are; a new screen is found by itself.</summary>
public sealed class EveryScreenTests
{
    /// <summary>The smallest letters that are read there, not guessed.</summary>
    static readonly (int Width, int Height, float LeastPixels)[] _windows =
    [
        (360, 800, 14),
        (540, 960, 14),
        (1024, 768, 14),
        (1280, 720, 15),
        (1920, 1080, 14),
        (2560, 1080, 14),
    ];

    [Fact]
    public void No_text_is_cut_off_hidden_by_a_notch_or_overlapped()
    {
        var mistakes = new List<string>();
        List<string> screens = EveryScreen.Find();
        // A game lives on one thread, so each language has its own games.
        Parallel.ForEach(ScreenStage.Languages, language =>
        {
            // Each language fills a list of its own without a lock and adds it to the shared one
            // at the end.
            var found = new List<string>();
            foreach (string name in screens)
            {
                // A new stage for each screen keeps texts and parts that one screen has changed
                // away from the next.
                using var stage = new ScreenStage(name);
                stage.Judge(language, found);
            }
            lock (mistakes)
                mistakes.AddRange(found);
        });
        AssertNone(mistakes.Distinct());
    }

    [Fact]
    public void In_windows_of_every_shape_all_can_be_read_and_pressed() =>
        AssertNoScreenHas(static stage =>
        {
            var found = new HashSet<string>();
            // The language is chosen before any window is judged, so that all sizes are measured
            // with the longest texts.
            stage.SpeakLongest();
            foreach ((int width, int height, float leastPixels) in _windows)
                stage.Judge(new CanvasFit(width, height), leastPixels, found);
            return found;
        });

    [Fact]
    public void In_a_very_wide_window_nothing_ends_before_it_does() =>
        AssertNoScreenHas(static stage => stage.FindEnds(new CanvasFit(1920, 1080), new CanvasFit(2560, 1080)));

    /// <summary>
    /// One case goes from tall to wide, the other from wide to tall, because a part may follow in
    /// one direction only.
    /// </summary>
    [Theory]
    [InlineData(540, 960, 1280, 720)]
    [InlineData(1280, 720, 360, 800)]
    public void A_window_that_changes_its_shape_takes_all_of_an_open_screen_along(
        int width,
        int height,
        int nextWidth,
        int nextHeight
    ) =>
        AssertNoScreenHas(stage =>
            stage.FindLeftBehind(new CanvasFit(width, height), new CanvasFit(nextWidth, nextHeight))
        );

    [Fact]
    public void Whatever_turns_turns_around_its_middle()
    {
        using GameDriver driver = GameDriver.Start("dim");
        int found = 0;
        var swinging = new SortedSet<string>(StringComparer.Ordinal);
        var middle = new Vector2(0.5f);
        foreach (Template template in driver.Content.All<Template>())
        {
            var turning = new List<Turning>();
            // Inactive parts are taken along, since most parts that turn could be hidden in a
            // template that was just made.
            template.Make().Object.GetAllInChildren(turning, alsoInactive: true);
            found += turning.Count;
            // In a wide window the part may have another place, whose anchor is its pivot then.
            foreach (Turning one in turning)
                if (
                    one.Object.Get<Box>() is { } box
                    && (box.Pivot != middle || one.Object.Get<WhenWide>()?.at is { } wide && wide.Anchor != middle)
                )
                    swinging.Add($"{template.Name}: {one.Object.Name}");
        }
        // Guards against an empty search, in which no part could be found swinging and the test
        // would pass for nothing.
        Assert.NotEqual(0, found);
        AssertNone(swinging);
    }

    [Fact]
    public void Each_button_is_heard_by_somebody()
    {
        var dead = new List<string>();
        foreach (string name in EveryScreen.Find())
        {
            using var stage = new ScreenStage(name);
            dead.AddRange(stage.FindDeadButtons());
        }
        AssertNone(dead);
    }

    [Fact]
    public void Opened_and_closed_ten_times_a_screen_leaves_nothing_behind()
    {
        var mistakes = new List<string>();
        foreach (string name in EveryScreen.Find())
        {
            using var stage = new ScreenStage(name);
            // Parts that are made at the first opening stay for the next ones.
            stage.Open();
            // Closed before the first count, so that both counts are taken in the same state.
            stage.Close();
            (int, int) before = stage.CountAll();
            for (int i = 0; i < 10; i++)
            {
                stage.Open();
                stage.Close();
            }
            // The count holds objects and listeners, so a handler that is added at each opening
            // shows up even if no object stays. Fewer than before is a mistake as well.
            if (stage.CountAll() is var after && after != before)
                mistakes.Add($"{name}: {before} became {after}");
        }
        AssertNone(mistakes);
    }

    /// <param name="find">Lists the mistakes of one screen.</param>
    static void AssertNoScreenHas(Func<ScreenStage, IEnumerable<string>> find)
    {
        // Threads finish in any order; the sorted set gives the same message each time and drops
        // what was found twice.
        var mistakes = new SortedSet<string>(StringComparer.Ordinal);
        Parallel.ForEach(EveryScreen.FindForPlayers(), name =>
        {
            using var stage = new ScreenStage(name);
            // Copying the result runs a lazy search to its end while the stage still lives, and
            // outside the lock, so that threads don't wait for each other's searches.
            List<string> found = [.. find(stage)];
            lock (mistakes)
                mistakes.UnionWith(found);
        });
        AssertNone(mistakes);
    }

    /// <summary>
    /// Comparing with an empty text, not a count, puts the mistakes themselves into the failure
    /// message, one to a line.
    /// </summary>
    static void AssertNone(IEnumerable<string> mistakes) => Assert.Equal("", string.Join("\n", mistakes));
}
