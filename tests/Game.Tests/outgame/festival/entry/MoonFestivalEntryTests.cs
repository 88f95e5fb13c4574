/*
 * Follows the player's way into the moon festival: the slot in the camp, the event page, the
 * window where song and difficulty are chosen, and the way back when entering fails. Each test of
 * the windows gets a FestivalNight, changes what its server tells or how far the player has come,
 * then clicks and runs the driver until the windows have caught up. Tell sets the server's answer,
 * OpenPage brings up the event page and Told puts what the entry window shows into one line to
 * compare. Server changes become visible only after time has run, so the order of change, run and
 * check matters.
 */
using Engine;
using Xunit;

public sealed class MoonFestivalEntryTests
{
    [Theory]
    [InlineData(News.Usual, true)]
    [InlineData(News.NoFestival, false)]
    [InlineData(News.TwoFestivals, false)]
    [InlineData(News.OtherCoin, false)]
    [InlineData(News.NoSongs, false)]
    [InlineData(News.Over, false)]
    [InlineData(News.EndsSoon, false)]
    [InlineData(News.NoAnswer, false)]
    public void The_window_is_there_while_the_festival_is(News told, bool isThere)
    {
        using var night = new FestivalNight();
        // The slot must be there beforehand, or the cases that expect it gone would prove nothing.
        Assert.True(night.Festival.slot.Object.IsOn);
        Tell(night.Server, told);
        night.OpenEntry();
        night.Festival.Refresh();
        // Five seconds outlast the 3000 ms that EndsSoon leaves, so the festival ends during the
        // run.
        night.Driver.Run(5);
        Assert.Equal((isThere, isThere), (night.Festival.slot.Object.IsOn, night.Entry.IsOpen));
    }

    [Fact]
    public void Songs_and_difficulties_go_round_and_say_what_they_pay()
    {
        // Stages count from zero: 4 means five are cleared, which opens the first five songs and
        // leaves the sixth asking for stage 6.
        using var night = new FestivalNight(clearedStage: 4);
        Assert.True(MoonCollectLocalRecords.Load("gate", 5) is { hasRecord: false });
        night.OpenEntry();
        // What is left for today caps the reward shown: Easy pays its full 400, Chaos is cut to
        // 450.
        night.Server.Events.events[0].minigameRemaining = 450;
        Assert.Equal("Dungeon Easy 400 0 Play True", Told(night));
        // Going back from the first difficulty leads to the last.
        night.Driver.Click(night.Entry.difficulty.less);
        Assert.Equal("Dungeon Chaos 450 0 Play True", Told(night));
        foreach (string place in new[] { "Sewer", "Library", "Kitchen", "Harbor" })
        {
            night.Driver.Click(night.Entry.song.more);
            Assert.Equal($"{place} Chaos 450 0 Play True", Told(night));
        }
        night.Driver.Click(night.Entry.song.more);
        Assert.Equal("Training Grounds Chaos 450 0 Chapter 1\nClear stage 6 to unlock False", Told(night));
        // Four clicks from the sixth song to the tenth and last; the next one returns to the
        // first.
        for (int song = 6; song < 10; song++)
            night.Driver.Click(night.Entry.song.more);
        Assert.Equal("Gate Chaos 450 0 Chapter 1\nClear stage 10 to unlock False", Told(night));
        night.Driver.Click(night.Entry.song.more);
        night.Driver.Click(night.Entry.difficulty.more);
        Assert.Equal("Dungeon Easy 400 0 Play True", Told(night));
        Assert.False(night.Entry.fullText.Object.IsOn);
        // With nothing left to earn the song can still be played: the reward falls to 0, the
        // button stays pressable and the notice appears.
        night.Server.Events.events[0].minigameRemaining = 0;
        Assert.Equal("Dungeon Easy 0 0 Play True", Told(night));
        Assert.True(night.Entry.fullText.Object.IsOn);
        Assert.Equal("Today's reward is yours. Songs still count for your record.", night.Entry.fullText.Value);
    }

    [Fact]
    public void The_festivals_own_page_leads_to_its_songs()
    {
        using var night = new FestivalNight();
        GenericEventPopupUI page = OpenPage(night);
        Assert.Equal(("Moon Festival", "Moon energy from songs"), (page.titleText.Value, page.minigame.title.Value));
        night.Driver.Click(page.modeButton);
        // The page closes and the entry window opens over several steps, so this waits for the
        // result, three seconds at most.
        night.Driver.StepUntil(() => night.Entry.IsOpen, maxSeconds: 3);
        Assert.False(page.IsOpen);
        night.Driver.Run(1);
        night.Driver.Press(Key.Escape);
        night.Driver.Run(1);
        // In the camp, and not in a list that he has never opened.
        Assert.Null(UIManager.Instance.CurrentOpenPopup);
    }

    [Fact]
    public void Before_the_first_stage_it_says_what_opens_it()
    {
        // -1 stands for no stage cleared, one below the first.
        using var night = new FestivalNight(clearedStage: -1);
        night.OpenEntry();
        Assert.False(night.Entry.IsOpen);
        Assert.True(night.Festival.state.Object.IsOn);
        Assert.Equal("Clear stage 1", night.Festival.state.levelText.Value);
        GenericEventPopupUI page = OpenPage(night);
        // The page's button is barred and gives the same reason as the slot, so there is no way
        // round the lock.
        Assert.False(page.modeButton.isPressable);
        Assert.Equal("Clear stage 1", page.modeButton.Object.GetInChildren<Text>().Value);
    }

    [Fact]
    public void A_lost_song_earns_less_than_a_won_one()
    {
        // Level 0 does not exist and is refused instead of being paid by a formula.
        Assert.Throws<ArgumentOutOfRangeException>(() => MoonFestivalRules.CompletionReward(0, true));
        Assert.Equal(500, MoonFestivalRules.CompletionReward(3, true));
        Assert.Equal(300, MoonFestivalRules.CompletionReward(3, false));
    }

    /// <summary>The song is heard where its best part begins, and the camp's music comes back.</summary>
    [Fact]
    public void A_song_can_be_heard_before_it_is_chosen_and_a_way_in_that_fails_leads_back()
    {
        using var night = new FestivalNight();
        // Taken before the window opens and compared at the very end, after the failed entry and
        // the closing of the window, to show that all was given back.
        string before = night.Borrowed;
        SoundSource preview = SoundManager.Instance.LocalPreviewBgmSourceA;
        night.OpenEntry();
        // The preview plays from a source of its own while the camp's music is hushed.
        Assert.True(preview.Clip is not null && SoundManager.Instance.BgmDirector.IsHushed);
        night.Driver.Click(night.Entry.enterButton);
        night.Driver.Run(0.3f);
        // Breaks off the entry 0.3 s after the click, while it is still under way.
        night.Festival.CloseEntry();
        // Waiting for the cover has to come first: the screen is not covered yet, so the next wait
        // alone would be over at once.
        night.Driver.StepUntil(() => night.Covers.IsCovered, 3);
        night.Driver.StepUntil(() => !night.Covers.IsCovered, 10);
        night.Driver.Run(0.5f);
        Assert.True(night.Entry.IsOpen);
        Assert.Equal("That didn't work. Please try again in a moment.", night.Entry.enterText.Value);
        Assert.False(MoonFestivalPlayController.IsRunning);
        night.Driver.Press(Key.Escape);
        night.Driver.Run(1);
        Assert.Equal(before, night.Borrowed);
    }

    static void Tell(FestivalServer server, News news)
    {
        // Every case begins with a valid festival and spoils one thing, so a closed window can be
        // traced to that alone. Usual has no case and leaves it as it is.
        GenericEventStatus festival = FestivalNight.Event();
        server.Events.events = [festival];
        switch (news)
        {
            case News.NoFestival:
                server.Events.events.Clear();
                break;
            case News.TwoFestivals:
                // Both are valid in themselves; it is having two at once that closes the window.
                server.Events.events.Add(FestivalNight.Event());
                break;
            case News.OtherCoin:
                festival.currencyItemId = "2050";
                break;
            case News.NoSongs:
                festival.minigameEnabled = false;
                break;
            case News.Over:
                festival.active = false;
                break;
            case News.EndsSoon:
                festival.endsAtUtcMs = DailyResetPolicy.NowUtcMs + 3000;
                break;
            case News.NoAnswer:
                server.Events = null;
                break;
        }
    }

    static GenericEventPopupUI OpenPage(FestivalNight night)
    {
        // The list of events is closed first, so that leaving the page later cannot lead back to
        // it.
        Popups.Get<EventModePopupUI>().Close();
        night.Driver.Run(1);
        GenericEventPopupUI page = Popups.Get<GenericEventPopupUI>();
        // The page is given its event, its resources and the present time before it opens.
        page.Bind(
            FestivalNight.Event(),
            night.Driver.Content.Get<GenericEventResources>("moon-collect"),
            DailyResetPolicy.NowUtcMs
        );
        page.Open();
        night.Driver.Run(1);
        return page;
    }

    static string Told(FestivalNight night)
    {
        // Lets more than a second pass first, so that changes to the server's data and clicks have
        // reached the texts. Each call therefore moves the game's time on.
        night.Driver.Run(1.1f);
        MoonFestivalEnterPopupUI entry = night.Entry;
        return $"{entry.song.value.Value} {entry.difficulty.value.Value} {entry.rewardText.Value} "
            + $"{entry.highScoreText.Value} {entry.enterText.Value} {entry.enterButton.isPressable}";
    }

    /// <summary>What the server tells of the festival.</summary>
    public enum News
    {
        Usual,
        NoFestival,
        TwoFestivals,
        OtherCoin,
        NoSongs,
        Over,
        EndsSoon,
        NoAnswer,
    }
}
