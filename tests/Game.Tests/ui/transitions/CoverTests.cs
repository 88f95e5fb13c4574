/*
 * Checks the covers that hide the screen: when they close and open, when their callbacks run, and
 * what becomes of requests that overlap. A test asks the canvas for covers, advances simulated
 * time with Run or Step, and then reads the cover state, the images and the words that callbacks
 * left in _told. xUnit builds a new instance for each case, so driver and list start fresh. Tests
 * that provoke logged errors check them and then empty the log.
 */
using Engine;
using Xunit;

public sealed class CoverTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    /// <summary>
    /// Holds the words in the order in which the callbacks ran. The word "never" belongs to
    /// callbacks that must stay silent, so it is missing from the expected lists.
    /// </summary>
    readonly List<string> _told = [];

    /// <summary>
    /// Built from the enum, so a new transition type is tested without a change here.
    /// </summary>
    public static TheoryData<TransitionType> Types => [.. Enum.GetValues<TransitionType>()];

    TransitionCanvasManager Covers => _driver.Find<TransitionCanvasManager>();
    /// <summary>
    /// Already true when a cover has just begun to close, while IsDark asks for one that is
    /// practically closed.
    /// </summary>
    bool IsHidden => Covers.transitionEffects.Exists(effect => effect.IsShown);

    /// <summary>Whether nothing behind the covers is seen.</summary>
    bool IsDark =>
        Covers.transitionEffects.Exists(static effect =>
            effect.IsShown && (effect.IsFade ? effect.image.tint.A : effect.image.Offset) >= 0.999f
        );

    public void Dispose() => _driver.Dispose();

    [Theory]
    [MemberData(nameof(Types))]
    public void Covered_from_the_first_moment_to_the_last(TransitionType type)
    {
        Assert.False(Covers.IsCovered || IsHidden);
        Covers.Cover(type, onCovered: Tell("covered"));
        Assert.True(Covers.IsCovered && IsHidden && _told.Count == 0);
        // Without a given duration a cover takes about a second: 0.9 s must be too early and 1.1 s
        // enough. The opening below is measured in the same way.
        _driver.Run(0.9f);
        Assert.Empty(_told);
        _driver.Run(0.2f);
        Covers.Uncover(type, onUncovered: Tell("open"));
        _driver.Run(0.9f);
        // IsCovered has to stay true until the opening is complete, not only until it begins.
        Assert.True(Covers.IsCovered && IsHidden);
        _driver.Run(0.2f);
        Assert.False(Covers.IsCovered || IsHidden);
        Assert.Equal(["covered", "open"], _told);
    }

    [Fact]
    public void The_hero_who_is_played_runs_across_the_cover()
    {
        var game = _driver.Find<GameManager>();
        Runs.Begin(_driver.Find<SaveLoadDataManager>());
        game.currentPlayerType = PlayerType.Mage;
        game.SpawnPlayerAt(new(0, new(3, 2, 0), ""), 0);
        foreach (
            TransitionType type in (TransitionType[])[TransitionType.Scroll, TransitionType.Circle, TransitionType.Fade]
        )
        {
            // Each cover begins when the one before is only 0.1 s old, so the right runner must be
            // there early in the movement, for each of the three looks.
            Covers.Cover(type);
            _driver.Run(0.1f);
            Assert.Equal("heroes/mage", Image(type).run.runner.Name);
        }
    }

    /// <summary>As after a change of his account. A stranger who ran there would look like another game.</summary>
    [Fact]
    public void On_the_cover_of_the_next_game_the_same_hero_runs_before_the_save_is_read()
    {
        // Both rounds get the same files, which is how the second driver can know what the first
        // one stored.
        var files = new ForgetfulFiles();
        foreach (bool isAgain in (bool[])[false, true])
        {
            using GameDriver driver = GameDriver.Start("ground", files: files);
            var covers = driver.Find<TransitionCanvasManager>();
            if (!isAgain)
            {
                driver.Find<SaveLoadDataManager>().InitializeFromLocal();
                driver.Find<SaveLoadDataManager>().ApplySelectedPlayerType(PlayerType.Mage);
            }
            // The second round has not initialized the save, so the mage it shows must come from
            // what the first round left behind.
            Assert.Equal(!isAgain, driver.Find<SaveLoadDataManager>().IsInitialized);
            covers.Cover(TransitionType.Fade);
            driver.Run(0.1f);
            Assert.Equal(
                "heroes/mage",
                covers.transitionEffects.Find(static effect => effect.type == TransitionType.Fade).image.run.runner.Name
            );
            // Must come before the driver is disposed at the end of the round, because the next
            // round reads what was stored.
            Game.Of<KeyValueStore>().Flush();
        }
    }

    [Fact]
    public void A_given_length_counts()
    {
        Covers.Cover(TransitionType.Fade, onCovered: Tell("covered"), duration: 0.3f);
        // Lies just past the given 0.3 s and far before the usual second, so a duration that is
        // ignored would fail here.
        _driver.Run(0.35f);
        Assert.Single(_told);
    }

    [Fact]
    public void A_newer_movement_silences_the_running_one()
    {
        Covers.Cover(TransitionType.Scroll);
        _driver.Run(1.1f);
        Covers.Uncover(TransitionType.Scroll, onUncovered: Tell("never"));
        // The scroll is now about halfway open, and its callback is still due.
        _driver.Run(0.5f);
        Covers.Cover(TransitionType.Circle, onCovered: Tell("never"));
        // Read without a step in between: the new cover removes the scroll at once, yet the screen
        // counts as covered throughout.
        Assert.Equal((true, false), (Covers.IsCovered, Image(TransitionType.Scroll).Object.IsActive));
        _driver.Run(0.5f);
        // Interrupts the circle after half of its way. The fade must be fully opaque within the
        // call, as the next line reads it without running the driver.
        Covers.EnsureFadeCover();
        Assert.Equal(1, Image(TransitionType.Fade).tint.A);
        // Longer than either silenced movement still needed, so a callback that was only delayed
        // would show up in the list.
        _driver.Run(1.2f);
        Assert.Empty(_told);
        // Under a closed cover the swap exchanges the images within the call.
        Covers.SwapCover(TransitionType.Scroll);
        Assert.Equal(
            (true, false),
            (Image(TransitionType.Scroll).Object.IsActive, Image(TransitionType.Fade).Object.IsActive)
        );
        Covers.UncoverGameEntry(TransitionType.Fade, onUncovered: Tell("open"));
        _driver.Run(1.1f);
        Assert.Equal(["open"], _told);
        Assert.False(IsHidden);
    }

    [Theory]
    [InlineData(TransitionType.Scroll, TransitionType.Fade)]
    [InlineData(TransitionType.Fade, TransitionType.Circle)]
    [InlineData(TransitionType.Circle, TransitionType.Circle)]
    public void What_a_cover_hides_is_not_seen_while_the_next_one_comes(TransitionType first, TransitionType second)
    {
        Covers.Cover(first);
        _driver.Run(1.1f);
        Covers.Cover(second);
        // The check stands before the step, so the first round sees the screen just after the
        // second cover was requested. That is where a gap would show if the old cover went before
        // the new one had closed.
        for (int i = 0; i < 130; i++)
        {
            Assert.True(IsDark);
            _driver.Step();
        }
        // After the loop the first cover must be gone, so that one effect alone is shown. The
        // Circle and Circle case asks the same of a cover that follows its own kind.
        Assert.Equal(second, Assert.Single(Covers.transitionEffects, effect => effect.IsShown).type);
    }

    [Fact]
    public void A_cover_that_changes_its_look_on_the_way_stays_closed()
    {
        Covers.Cover(TransitionType.Circle, onCovered: Tell("covered"));
        _driver.Run(0.5f);
        Covers.SwapCover(TransitionType.Fade);
        // Makes 1.1 s since Cover was called. The callback must come once and on time, although
        // the look changed after 0.5 s.
        _driver.Run(0.6f);
        Assert.Equal(["covered"], _told);
        Assert.True(
            Covers.IsCovered
                && Image(TransitionType.Fade).Object.IsActive
                && !Image(TransitionType.Circle).Object.IsActive
        );
        Covers.Uncover(TransitionType.Fade);
        _driver.Run(0.5f);
        // Comes halfway through the opening and must end it: a second later, when the screen would
        // long be open, the circle stands closed at Offset 1 and catches presses.
        Covers.SwapCover(TransitionType.Circle);
        _driver.Run(1);
        Assert.True(Covers.IsCovered && Image(TransitionType.Circle) is { CatchesPresses: true, Offset: 1 });
    }

    [Fact]
    public void A_fade_that_is_replaced_in_the_moment_when_it_is_closed_leaves_the_screen_covered()
    {
        Covers.Cover(TransitionType.Fade, onCovered: Tell("covered"));
        // Stops in the step in which the alpha reaches exactly 1. At that point the fade is closed
        // but its callback is still waiting, and this narrow moment is what the test needs.
        _driver.StepUntil(() => Image(TransitionType.Fade).tint.A == 1, maxSeconds: 2);
        // It waits until a picture was drawn with it.
        Assert.Empty(_told);
        // The waiting callback belongs to the cover and not to the fade image, so it must outlive
        // the swap and run once.
        Covers.SwapCover(TransitionType.Circle);
        _driver.Run(0.2f);
        Assert.Equal(["covered"], _told);
        Assert.True(Covers.IsCovered);
    }

    [Fact]
    public void An_opening_cover_that_is_hurried_goes_on_from_where_it_is()
    {
        Covers.EnsureFadeCover();
        Covers.Uncover(TransitionType.Fade, onUncovered: Tell("never"), duration: 2);
        _driver.Run(0.5f);
        Covers.Uncover(TransitionType.Fade, onUncovered: Tell("open"), duration: 0.4f);
        _driver.Run(0.2f);
        // With an even fade, 0.5 s of 2 s leave an alpha of 0.75. The hurried opening goes from
        // there to 0 in 0.4 s, so half of that time leaves about 0.375. Had it begun again at 1,
        // the value would be 0.5 and out of range.
        Assert.InRange(Image(TransitionType.Fade).tint.A, 0.3f, 0.45f);
        Assert.True(Covers.IsCovered);
        _driver.Run(0.3f);
        Assert.Equal(["open"], _told);
        Assert.False(Covers.IsCovered || IsHidden);
    }

    [Fact]
    public void An_open_screen_is_not_closed_to_be_opened()
    {
        // On an open screen the swap covers nothing, so the Uncover that follows has nothing to
        // open and runs its callback within the call.
        Covers.SwapCover(TransitionType.Fade);
        Covers.Uncover(TransitionType.Fade, onUncovered: Tell("open"));
        Assert.Equal(["open"], _told);
        Assert.False(IsHidden);
        // A screen that only looks covered still opens.
        Covers.EnforceFadeCoverSilent();
        Covers.Uncover(TransitionType.Fade);
        _driver.Run(1.1f);
        Assert.False(IsHidden);
    }

    [Fact]
    public void A_cover_that_this_canvas_lacks_holds_nobody_up()
    {
        Covers.transitionEffects.RemoveAll(effect => effect.type == TransitionType.Circle);
        // With the circle removed, the request falls back to the fade, which closes in the usual
        // time and then runs the callback.
        Covers.Cover(TransitionType.Circle, onCovered: Tell("faded"));
        _driver.Run(1.1f);
        Assert.Equal(1, Image(TransitionType.Fade).tint.A);
        Assert.Contains("circle=missing, ", Covers.CoverDebugState);
        Covers.Uncover(TransitionType.Circle);
        _driver.Run(1.1f);
        // Without a single effect there is nothing to fall back to. The callback then runs within
        // the call and the screen stays uncovered, so whoever waits for it goes on.
        Covers.transitionEffects.Clear();
        Covers.Cover(TransitionType.Circle, onCovered: Tell("nothing"));
        Assert.Equal(["faded", "nothing"], _told);
        Assert.False(Covers.IsCovered);
    }

    [Fact]
    public void A_cleared_cover_does_not_come_back()
    {
        Covers.Cover(TransitionType.Circle, onCovered: Tell("never"));
        _driver.Run(0.5f);
        Covers.ForceClearGameEntryCover(null, Tell("cleared"));
        // The circle needed only about half a second more, so a movement that had survived the
        // clearing would have told "never" by now.
        _driver.Run(1);
        Assert.Equal(["cleared"], _told);
        Assert.False(Covers.IsCovered || IsHidden);
    }

    [Fact]
    public void Two_changes_of_place_at_once_both_come_to_their_end()
    {
        Covers.TransitionOnly(Tell("a"), 0.8f, TransitionType.Scroll, postAction: Tell("a open"));
        _driver.Run(0.5f);
        // The action throws while the first change is still under way. It must cost one logged
        // error and no more: both changes still run their postAction and the screen opens.
        Covers.TransitionOnly(
            () => throw new InvalidOperationException("the floor is gone"),
            0.1f,
            TransitionType.Circle,
            postAction: Tell("b open")
        );
        _driver.Run(6);
        // Sorted by text, because the test leaves open which of the two changes ends first.
        Assert.Equal(["a", "a open", "b open"], _told.Order());
        Assert.False(Covers.IsCovered || IsHidden);
        Assert.Single(_driver.Log.Errors);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void The_screen_opens_only_when_the_last_who_needs_it_covered_is_done()
    {
        Covers.TransitionOnly(null, holdSeconds: 2);
        _driver.Run(0.5f);
        Covers.TransitionOnly(null, holdSeconds: 0.1f, TransitionType.Circle, postAction: Tell("short"));
        // The short change reaches its postAction while the longer one still needs the cover. A
        // postAction therefore says that its own change is over, not that the screen is open.
        _driver.StepUntil(() => _told.Count > 0, maxSeconds: 3);
        _driver.Run(0.5f);
        Assert.True(IsDark);
        _driver.Run(3);
        Assert.False(Covers.IsCovered || IsHidden);

        Covers.TransitionOnly(null, holdSeconds: 0.5f, postAction: Tell("behind"));
        _driver.Run(1.2f);
        // The result arrives while the change is still running. That change may finish and tell
        // "behind", but the screen stays dark until the result is hidden.
        Covers.ShowResultWithTransition(true, null, null);
        _driver.Run(4);
        Assert.Equal(["short", "behind"], _told);
        Assert.True(IsDark);
        Covers.HideResultWithTransition();
        _driver.Run(2);
        Assert.False(Covers.IsCovered || IsHidden);
    }

    [Fact]
    public void Whoever_needs_the_cover_for_a_moment_does_not_hold_up_its_opening()
    {
        Covers.EnsureFadeCover();
        CoverHold first = Covers.Hold(),
            second = Covers.Hold();
        // Asks for the opening while the second hold still stands, so the screen may open only
        // once that one is released too.
        first.Open(TransitionType.Fade, duration: 1);
        second.Dispose();
        _driver.Run(0.6f);
        // Taken and released 0.6 s into an opening of 1 s. The two runs make 1.2 s, which is
        // enough if the opening goes on; had it started again here, it would be only 0.6 s along.
        Covers.Hold().Dispose();
        _driver.Run(0.6f);
        Assert.False(Covers.IsCovered || IsHidden);
    }

    [Fact]
    public void A_way_that_never_ends_keeps_later_ones_in_the_dark_only_once()
    {
        Covers.TransitionOnly(null, holdSeconds: 1000);
        // Far shorter than the hold of 1000 s, so the screen can be open only because the recovery
        // stepped in.
        _driver.Run(33);
        Assert.False(Covers.IsCovered || IsHidden);
        // If the abandoned change still counted, this one would stay dark behind it. It has to
        // open normally and add no second error.
        Covers.TransitionOnly(null);
        _driver.Run(3);
        Assert.False(Covers.IsCovered || IsHidden);
        Assert.Contains("stale auto-recover", Assert.Single(_driver.Log.Errors));
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void A_cover_stays_as_long_as_something_is_shown_in_front_of_it()
    {
        Covers.EnsureFadeCover();
        Covers.ShowLoadingMark();
        // Much longer than the cover lasts once the mark is hidden: below, it is still there after
        // 7 s and gone by 9 s. The wait must therefore not run while the mark is shown.
        _driver.Run(20);
        Assert.True(Covers.IsCovered);
        Covers.HideLoadingMark();
        // Whoever goes on behind it has time for that.
        _driver.Run(7);
        Assert.True(Covers.IsCovered);
        _driver.Run(2);
        Assert.False(Covers.IsCovered || IsHidden);
        Assert.Contains("Fade cover stale", Assert.Single(_driver.Log.Errors));
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void The_player_takes_his_time_for_the_map_and_for_a_result()
    {
        _driver.SkipsMap = false;
        Covers.Cover(TransitionType.Scroll);
        Covers.worldMapUI.Open();
        // A forgotten cover opens after about half a minute, so 40 s prove that the open map
        // suspends that limit. The result below is tested with the same span.
        _driver.Run(40);
        Assert.True(Covers.IsCovered);
        Covers.worldMapUI.Close();
        Covers.ShowResultWithTransition(true, null, null);
        _driver.Run(40);
        Assert.True(Covers.IsCovered);
    }

    [Fact]
    public void A_forgotten_cover_opens_by_itself_after_half_a_minute()
    {
        foreach (TransitionType type in new[] { TransitionType.Scroll, TransitionType.Circle })
        {
            Covers.Cover(type);
            // The limit counts from the call of Cover: still covered after 29 s, open by 32 s,
            // with one logged error for each type.
            _driver.Run(29);
            Assert.True(Covers.IsCovered);
            _driver.Run(3);
            Assert.False(Covers.IsCovered || IsHidden);
        }
        Assert.Equal(2, _driver.Log.Errors.Count);
        _driver.Log.Errors.Clear();
    }

    [Fact]
    public void Random_covers_scenes_and_popups_never_leave_the_screen_dark_or_play_waiting()
    {
        // The fixed seed repeats the same sequence in each run, so the step number in a failure
        // message leads back to the same moment.
        var chance = new SeededChance(11);
        int begun = 0,
            ended = 0;
        for (int step = 0; step < 10_000; step++)
        {
            if (ChangeSomething(chance, () => ended++))
                begun++;
            _driver.Step();
            // The rule that must hold after each step: no effect is shown unless the canvas also
            // counts as covered.
            Assert.True(!IsHidden || Covers.IsCovered, $"step {step}: {Covers.CoverDebugState}");
            // With no popup open and none on its way, nothing may keep the play paused.
            if (UIManager.Instance is { CurrentOpenPopup: null, IsTransitioning: false })
                Assert.False(GameManager.Instance.InGamePlayPauseCheck(), $"step {step}: play waits for nothing");
        }
        Covers.HideResultWithTransition();
        UIManager.Instance.CloseAllPopups();
        // Outlasts the half minute after which a forgotten cover opens by itself, so the last
        // changes have ended before they are counted.
        _driver.Run(40);
        Assert.False(Covers.IsCovered || IsHidden || Covers.IsResultPanelVisible(), Covers.CoverDebugState);
        Assert.False(GameManager.Instance.InGamePlayPauseCheck());
        // Keeps the comparison below from passing with nothing begun. Four draws of 600 begin a
        // change, which makes about 67 in 10,000 steps.
        Assert.True(begun > 30);
        Assert.Equal(begun, ended);
        // Where everybody covers at once, some wait too long.
        _driver.Log.Errors.RemoveAll(error =>
            error.Contains("stale auto-recover", StringComparison.Ordinal)
            || error.Contains("callback timeout", StringComparison.Ordinal)
        );
    }

    /// <summary>In most steps nothing new happens, so that covers also come to their end.</summary>
    /// <returns>Whether a change of place has begun, which tells <paramref name="ended"/> once.</returns>
    bool ChangeSomething(SeededChance chance, Action ended)
    {
        TransitionType[] types = Enum.GetValues<TransitionType>();
        TransitionType type = types[chance.Next(0, types.Length)];
        // The upper bound is exclusive, as the index above requires. Draws from 30 to 599 match no
        // case, so 95 of 100 steps start nothing.
        switch (chance.Next(0, 600))
        {
            case < 4:
                Covers.Cover(type);
                break;
            case < 8:
                Covers.Uncover(type);
                break;
            case < 12:
                // Holds for 0, 0.3 or 0.6 s. This is the one branch that hands on the callback,
                // and so the one that returns true; otherwise the two counts of the caller would
                // drift apart.
                Covers.TransitionOnly(null, chance.Next(0, 3) * 0.3f, type, postAction: ended);
                return true;
            case 12:
                Covers.TransitionToScene(type, "playground");
                break;
            case 13:
                Covers.BeginScenePreload(chance.Next(0, 2) == 0 ? "playground" : "places");
                break;
            case 14:
                Covers.EnsureFadeCover();
                break;
            case 15:
                Covers.SwapCover(type);
                break;
            case 16:
                Covers.ShowResultWithTransition(true, null, null);
                break;
            case 17:
                Covers.HideResultWithTransition();
                break;
            case 18:
                // Nested as on a real way home: the cover for the camp comes once the result is
                // hidden, and its callback opens the screen again.
                Covers.HideResultUnderCircle(
                    () => Covers.CoverForCampReturn(() => Covers.Uncover(TransitionType.Scroll)),
                    true
                );
                break;
            case < 25:
                Popups.Get<GiveUpPopup>().Open(null, null);
                break;
            case < 30:
                UIManager.Instance.CloseCurrentPopup();
                break;
        }
        return false;
    }

    /// <summary>
    /// Find gives the default value for a type that the canvas lacks, so ask only for types still
    /// in the list.
    /// </summary>
    CoverImage Image(TransitionType type) => Covers.transitionEffects.Find(effect => effect.type == type).image;

    Action Tell(string word) => () => _told.Add(word);
}
