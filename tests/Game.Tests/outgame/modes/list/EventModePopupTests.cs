/*
 * Opens the list of event modes in a running game and checks which modes are unlocked, what line
 * stands under a window, what a key tag says and how the windows move. xUnit makes a new instance
 * for each test case, so each has its own game, brought to the camp in the constructor and ended
 * in Dispose. The tests set the player's progress in Server first and then open or question List.
 * Where something takes time, _driver runs the game on before the next check.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class EventModePopupTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game");

    public EventModePopupTests() => _driver.WaitForCamp();

    ServerAuthorityData Server => _driver.Find<SaveLoadDataManager>().Server;
    static EventModePopupUI List => Popups.Get<EventModePopupUI>();

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// Looks through inactive children too, so a window on a hidden page is found as well. Null
    /// means that no window has the mode, while two windows with the same mode make SingleOrDefault
    /// throw and fail the test.
    /// </summary>
    static EventModeBannerUI? WindowOf(GameModeType mode)
    {
        List<EventModeBannerUI> windows = [];
        List.Object.GetAllInChildren(windows, alsoInactive: true);
        return windows.SingleOrDefault(window => window.Mode == mode);
    }

    /// <summary>What stands under the window of a mode.</summary>
    static string? LineOf(GameModeType mode) => WindowOf(mode)?.state.levelText.Value;

    /// <summary>
    /// BorderBlockade may lack a window here, but its text is still demanded, because the first
    /// check runs for it too.
    /// </summary>
    [Fact]
    public void Each_mode_has_a_window_and_a_text_that_says_what_to_do() => Assert.All(ModeTrial.Modes, static mode =>
        {
            Assert.True(ModeBriefing.WhatToDo(mode).Length > 0, $"content/texts/modes.json has mode.about.{mode}");
            // The raid's window is another one, since it changes with the season.
            Assert.True(
                mode == GameModeType.BorderBlockade || WindowOf(mode) is not null,
                "event-mode-popup.xml has its window"
            );
        });

    [Fact]
    public void Thousands_of_keys_are_written_short()
    {
        Server.highestNormalStageCleared = 9;
        Server.RefreshEventModeUnlocks();
        Server.goldenKey = 1_234_567;
        List.Open();
        _driver.Run(2);
        // 1,234,567 / 1000 = 1234.567, which is rounded to one decimal. There is no further step
        // to millions and no sign between the thousands.
        Assert.Equal("1234.6K/3", WindowOf(GameModeType.GoldenGhoul).Object.GetInChildren<KeyTag>().costText.Value);
    }

    /// <summary>
    /// The names must stand in ordinal order, as the test sorts them that way before it joins them.
    /// Rows three and four differ only in the Astra levels: 20 + 20 = 40 adds Stardust.
    /// </summary>
    [Theory]
    [InlineData(-1, 0, "")]
    [InlineData(2, 0, "GoldenGhoul")]
    [InlineData(4, 0, "GoldenGhoul IcePuzzle Sokoban StoneDaily")]
    [InlineData(4, 20, "GoldenGhoul IcePuzzle Sokoban Stardust StoneDaily")]
    [InlineData(9, 20, "Classic GoldenGhoul IcePuzzle Sokoban Stardust StoneDaily TrialOfBlasphemer")]
    public void The_campaign_opens_the_modes(int cleared, int astra, string open)
    {
        Server.highestNormalStageCleared = cleared;
        Server.astraAttackLevel = astra;
        Server.astraHpLevel = astra;
        // Has to follow the three values above, so that it works with them.
        Server.RefreshEventModeUnlocks();
        Assert.Equal(
            open,
            string.Join(
                ' ',
                Enum.GetValues<GameModeType>()
                    .Where(List.Controller.IsModeUnlocked)
                    .Select(static mode => $"{mode}")
                    .Order(StringComparer.Ordinal)
            )
        );
    }

    /// <summary>
    /// Stardust waits for a stage and for Astra levels, and only the first unmet condition is told.
    /// With 4 cleared the stage told as 5 counts as reached, so the field runs one behind the
    /// number the player reads.
    /// </summary>
    [Theory]
    [InlineData(3, "UI_UnlockCondition_Info", 5)]
    [InlineData(4, "UI_AstraUnlockReq_Info", 40)]
    public void A_closed_window_says_what_is_missing_next(int cleared, string text, int number)
    {
        Server.highestNormalStageCleared = cleared;
        List.Open();
        // Read without running the game on, so the line has to be there when Open returns.
        Assert.Equal(Game.Of<Texts>().Format(text, number), LineOf(GameModeType.Stardust));
    }

    [Fact]
    public void A_window_says_how_far_the_player_came_as_soon_as_the_server_tells_it()
    {
        _driver.SignIn();
        Server.highestNormalStageCleared = 20;
        string chapter = WaveModeConfirmPopupUI.Chapters[0].ChapterId;
        // The delay keeps the answers away long enough to see the line that stands there before
        // them, which is level 1.
        _driver.Server.DelaySeconds = 1;
        // Both answers tell what is done, and the window names what comes next: level 2 becomes 3,
        // and floor 7 becomes B8F. The space between the last braces is needed, since two together
        // would end an interpolation in a $$ string.
        _driver.Server.Instead = new Dictionary<string, string>
        {
            ["gameWaveGetChapterProgress"] =
                $$"""{"ok":true,"data":{"ok":true,"progress":{"chapterId":"{{chapter}}","highestClearedLevel":2} } }""",
            ["stoneHiddenMineGetState"] = """{"ok":true,"data":{"ok":true,"seeded":true,"floorProgress":7} }""",
        };
        List.Open();
        Assert.Equal(Level(1), LineOf(GameModeType.TrialOfBlasphemer));
        _driver.StepUntil(static () => LineOf(GameModeType.TrialOfBlasphemer) == Level(3), maxSeconds: 5);
        _driver.StepUntil(static () => LineOf(GameModeType.StoneDaily) == "B8F", maxSeconds: 5);
        // No time runs before the check, so the open list must follow a change of the local state
        // at once.
        HiddenMineLocalState.ApplyServerState(new() { floorProgress = 8 }, forcePickaxeMirror: false);
        Assert.Equal("B9F", LineOf(GameModeType.StoneDaily));

        static string Level(int number) => Game.Of<Texts>().Format("modes.level", number);
    }

    [Fact]
    public void A_list_at_rest_allocates_no_more_than_the_camp()
    {
        Server.highestNormalStageCleared = 20;
        long camp = Garbage.Of(() => _driver.Run(1));
        List.Open();
        // Lets the opening pass first, so that only the list at rest is measured against the
        // camp's second.
        _driver.Run(2);
        Assert.InRange(Garbage.Of(() => _driver.Run(1)), 0, camp);
    }

    [Fact]
    public void Windows_rise_one_by_one_and_are_whole_whatever_happens_meanwhile()
    {
        EventModePopupController controller = List.Controller;
        List.Open();
        _driver.Run(0.1f);
        // Proves that the windows are still moving. Without it the checks below would also pass if
        // nothing ever moved.
        Assert.Contains(WindowsOf(controller.dailyContent), static window => window.Shift != Vector2.Zero);
        // Leaves the page in mid-movement. Its windows must be whole at once, as no time runs
        // before they are checked.
        controller.ShowChallengeTab();
        Assert.All(WindowsOf(controller.dailyContent), AssertWhole);
        Assert.Equal((false, true), (controller.dailyContent.Object.IsOn, controller.challengeContent.Object.IsOn));
        _driver.Run(0.05f);
        List.Close();
        Assert.All(WindowsOf(controller.challengeContent), AssertWhole);
        _driver.Run(1);
        List.Open();
        _driver.Run(1.5f);
        Assert.All(WindowsOf(controller.challengeContent), AssertWhole);

        // Whole means in its place, fully visible and not letting through. A window without a
        // Group counts as whole in the last two.
        static void AssertWhole(Box window) =>
            Assert.Equal(
                (Vector2.Zero, 1f, false),
                (window.Shift, window.Object.Get<Group>()?.alpha ?? 1, window.Object.Get<Group>()?.letsThrough ?? false)
            );
        static IEnumerable<Box> WindowsOf(Box page) => page.Object.Children.Select(static window => window.Get<Box>());
    }
}
