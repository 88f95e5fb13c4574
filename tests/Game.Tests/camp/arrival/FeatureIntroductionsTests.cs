/*
 * Plays camp arrivals in a running game and checks which introductions of new content come up, in
 * what order and how many on a day. Most tests set the server's progress and then call Arrive,
 * which lets the camp stand, closes whatever popup comes up and returns the names it saw.
 * AllOnTheirDays repeats this over several days by moving the clock. Tests about fingers, presses
 * or late data start the arrival themselves and step the driver. The clock and the list of events
 * are handed to the driver at its start, so a test moves the game's time through _clock and reads
 * reported events from _told.
 */
using System.Numerics;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class FeatureIntroductionsTests : IDisposable
{
    readonly WallClock _clock = new(new(2026, 5, 4, 10, 0, 0, TimeSpan.Zero));
    readonly ToldEvents _told = new();
    readonly GameDriver _driver;

    GameManager Play => _driver.Find<GameManager>();
    NewContentPopup News => _driver.Find<PopupCanvasManager>().newContent;
    ServerAuthorityData Server => _driver.Find<SaveLoadDataManager>().Server;
    /// <summary>
    /// An idle flow is not enough: a pause that outlasts the arrival also keeps it from being over,
    /// so Arrive would not come to its end.
    /// </summary>
    bool IsOver => _driver.Find<CampArrivalFlowManager>().IsIdle && !Play.InGamePlayPauseCheck();

    public FeatureIntroductionsTests()
    {
        _driver = GameDriver.Start("1.Game", wallClock: _clock, journal: new(_told));
        _driver.WaitForCamp();
        // Somebody new is shown one thing at a time.
        Server.deathCount = 10;
    }

    public void Dispose() => _driver.Dispose();

    /// <summary>
    /// A null adds no track for the second chapter. With -1 the chapter is unlocked but has no
    /// cleared stage, which is enough for chapter2; 4 brings challengeMode2 as well.
    /// </summary>
    [Theory]
    [InlineData(1, null, "exchange")]
    [InlineData(2, null, "exchange pass membership specialDungeon rankings")]
    [InlineData(4, null, "exchange pass membership specialDungeon rankings secretMine stone")]
    [InlineData(9, -1, "exchange pass membership specialDungeon rankings secretMine stone challengeMode chapter2")]
    [InlineData(
        9,
        4,
        "exchange pass membership specialDungeon rankings secretMine stone challengeMode chapter2 challengeMode2"
    )]
    public void What_the_campaign_has_opened_is_shown_once_and_little_by_little(
        int cleared,
        int? clearedOfChapter2,
        string expected
    )
    {
        Server.highestNormalStageCleared = cleared;
        // The pattern skips null alone, so -1 still adds its unlocked track.
        if (clearedOfChapter2 is { } highest)
            Server.campaignProgress.tracks.Add(
                new()
                {
                    chapterId = "main_002",
                    unlocked = true,
                    highestClearedStageIndex = highest,
                }
            );
        AllOnTheirDays(expected);
        // A second account on this device hasn't seen the introductions.
        AuthRuntimeContext.Instance.SetSession(new() { LegacyPlayerId = "sister" });
        // The clock goes on from where the first round left it. The whole list must come again, so
        // what was seen has to be kept for each account and not for the device.
        AllOnTheirDays(expected);
    }

    /// <summary>For the second player it is seven o'clock when the server's day ends.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(-5)]
    public void An_evening_brings_no_more_than_two_however_late_it_gets(int hoursAhead)
    {
        _clock.AheadOfUtc = TimeSpan.FromHours(hoursAhead);
        Server.highestNormalStageCleared = 4;
        _clock.Begin = _clock.Begin.Date.AddHours(23);
        // A tuple is evaluated from left to right, so the first name belongs to the earlier
        // homecoming.
        Assert.Equal(("exchange", "pass"), (Arrive(), Arrive()));
        // Two have been shown, which is the limit. Two hours later there is a new date for the
        // first player and still evening for the second, and neither may get a third. It takes
        // twelve hours more until membership comes.
        _clock.Begin += TimeSpan.FromHours(2);
        Assert.Equal("", Arrive());
        _clock.Begin += TimeSpan.FromHours(12);
        Assert.Equal("membership", Arrive());
    }

    [Fact]
    public void A_raid_and_the_star_are_introduced_as_soon_as_they_can_be_played()
    {
        _driver.SignIn();
        Server.highestNormalStageCleared = 4;
        Server.astraAttackLevel = 20;
        Server.astraHpLevel = 20;
        // With the other introductions not ready, those that stage 4 has opened can't come first
        // and use up the day's two places.
        foreach (NewFeature feature in Features())
            feature.isReady = feature == News.raid || feature == News.stardust;
        // The raid is marked as ready but no raid guest stands in the camp, so this arrival may
        // show stardust only. The guest set further down is what lets the raid follow.
        Game.Own<CampGuestList>().Set(CampGuest.Kind.Raid, []);
        Assert.Equal("stardust", Arrive());
        Game.Own<CampGuestList>()
            .Set(
                CampGuest.Kind.Raid,
                [new(CampGuest.Kind.Raid, "", Game.Of<PictureBook>()["icons/raid-coin"], 0, static () => { })]
            );
        Assert.Equal("raid", Arrive());
        // The comparison respects order and length: one Viewed event for each of the two popups,
        // stardust's first, and none besides.
        Assert.Equal(
            [RtContent.KeyDungeon, RtContent.BorderBlockade],
            _told
                .Of(RtEvent.Content)
                .Where(static one => one["phase"] == RtContentPhase.Viewed)
                .Select(static one => one["content_id"])
        );
    }

    [Fact]
    public void What_does_not_exist_yet_is_shown_later()
    {
        Server.highestNormalStageCleared = 4;
        // Stage 4 would open seven introductions, but nothing may be shown, or noted as shown,
        // while its feature isn't ready.
        Features().ForEach(static feature => feature.isReady = false);
        Assert.Equal("", Arrive());
        News.stone.isReady = true;
        // A stored 2 must not count as seen, so stone still comes up.
        Game.Of<KeyValueStore>().SetInt($"camp_content_unlock_stage5_stone_popup_shown_v1_{AuthRuntimeContext.Uid}", 2);
        Assert.Equal("stone", Arrive());
        // In the campaign's order pass stands before stone. It was passed over while it wasn't
        // ready, and must still get its turn afterwards.
        News.pass.isReady = true;
        Assert.Equal("pass", Arrive());
    }

    [Fact]
    public void What_the_player_has_seen_elsewhere_is_not_shown_even_if_the_server_says_so_late()
    {
        Server.highestNormalStageCleared = 1;
        BackendEndpoints.SetRuntimeOverride("https://far.example");
        Play.Arrival.CampStands();
        _driver.Run(1);
        // The exchange would be due after stage 1. The mark is set a second after the arrival
        // began, so the arrival has to heed a mark that wasn't there at its start.
        SaveLoadDataManager.Instance.Local.shownIntroductions["camp_content_unlock_exchange_popup_shown_v1"] = 1;
        _driver.Run(5);
        // IsOver is checked too, because a popup that is merely still on its way would also be
        // inactive.
        Assert.Equal((true, false), (IsOver, News.IsActive));
    }

    [Fact]
    public void A_clock_that_was_ahead_for_a_while_holds_nothing_back()
    {
        Server.highestNormalStageCleared = 4;
        Game.Of<KeyValueStore>().SetInt($"camp_content_unlock_popups_of_day_{AuthRuntimeContext.Uid}", 100_000);
        Assert.Equal("exchange", Arrive());
    }

    [Fact]
    public void A_sign_that_still_grows_is_whole_again_the_next_time()
    {
        PopupCanvasManager hub = _driver.Find<PopupCanvasManager>();
        Assert.True(hub.OpenTutorialPassContentsPopup());
        _driver.Run(0.1f);
        Assert.True(hub.OpenTutorialQuestContentsPopup());
        // The second popup replaces the first after 0.1 seconds, while the first icon still grows.
        // That icon has to jump to its full size of 1 as its popup goes, while the new one begins
        // at 0.
        Assert.Equal(
            (1, false, 0),
            (News.pass.icon.Object.LocalScale.X, News.pass.IsActive, News.quest.icon.Object.LocalScale.X)
        );
        _driver.Run(0.5f);
        Assert.Equal(1, News.quest.icon.Object.LocalScale.X);
        _driver.Press(Key.Escape);
        _driver.Run(0.3f);
        // Escape must clear both records, the hub's flag and the popup that the UI manager holds.
        Assert.Equal((false, null), (hub.IsTutorialContentsOpenPopupOpen, _driver.Find<UIManager>().CurrentOpenPopup));
    }

    [Fact]
    public void It_waits_until_no_finger_screen_or_lesson_is_in_its_way()
    {
        Server.highestNormalStageCleared = 1;
        Vector2 middle = new(540, 960);
        _driver.Touch(1, middle);
        Play.Arrival.CampStands();
        _driver.Run(2);
        Assert.False(News.IsActive);
        // The settings open before the finger is lifted, and no step is run between their closing
        // and the start of the lesson. So there is no free moment in which the popup could rightly
        // come.
        SettingsPopupUI settings = Popups.Open<SettingsPopupUI>();
        _driver.Lift(1, middle);
        _driver.Run(2);
        Assert.False(News.IsActive);
        settings.Close();
        TutorialManager lessons = _driver.Find<TutorialManager>();
        SaveLoadDataManager save = _driver.Find<SaveLoadDataManager>();
        // The stage is Tutorial just while the sequence is started, then Camp again. Thus a lesson
        // runs in the camp, and the lesson itself is what holds the popup back.
        save.Progress.currentStage = StageType.Tutorial;
        lessons.IsTutorialActive = true;
        Assert.True(lessons.StartTutorialSequence(TutorialStepType.Bless, Play.ActivePlayer.Object));
        save.Progress.currentStage = StageType.Camp;
        _driver.Run(2);
        Assert.False(News.IsActive);
        lessons.StopTutorialSequence();
        _driver.StepUntil(() => News.IsActive, 3);
    }

    [Fact]
    public void Presses_of_a_player_who_still_walks_do_not_close_it()
    {
        Server.highestNormalStageCleared = 1;
        Play.Arrival.CampStands();
        _driver.StepUntil(() => News.IsActive, 3);
        // The clicks come about 0, 0.25 and 0.5 seconds after the popup. In Arrive a single click
        // after half a second closes it, so here the earlier presses must prolong the wait. Half a
        // second without a press then lets the next click through.
        for (int steps = 0; steps < 3; steps++)
        {
            _driver.Click(News.CloseButton);
            _driver.Run(0.25f);
        }
        Assert.True(News.IsActive);
        _driver.Run(0.5f);
        _driver.Click(News.CloseButton);
        Assert.False(News.IsActive);
    }

    /// <summary>One on each homecoming, two on each day.</summary>
    void AllOnTheirDays(string expected)
    {
        const int ADay = 2;
        // The empty day at the end proves that nothing is left over. Five names, for example, make
        // days of two, two, one and none.
        foreach (string[] today in expected.Split(' ').Chunk(ADay).Append([]))
        {
            for (int homecoming = 0; homecoming < ADay; homecoming++)
                Assert.Equal(today.ElementAtOrDefault(homecoming) ?? "", Arrive());
            // A third homecoming on the same day brings nothing, even if more is due tomorrow.
            Assert.Equal("", Arrive());
            _clock.Begin += TimeSpan.FromDays(1);
        }
    }

    List<NewFeature> Features()
    {
        var all = new List<NewFeature>();
        // Features that aren't being shown are inactive, and must be found all the same.
        News.Object.GetAllInChildren(all, alsoInactive: true);
        return all;
    }

    /// <summary>The names of all that was shown, each closed by its button.</summary>
    string Arrive()
    {
        List<string> seen = [];
        Play.Arrival.CampStands();
        // The condition does the work as well. While a popup is up it notes the name, waits half a
        // second because earlier presses are ignored, clicks and asks for another round. It ends
        // once no popup is up and the arrival is over.
        _driver.StepUntil(
            () =>
            {
                if (!News.IsActive)
                    return IsOver;
                // Single throws unless exactly one feature is active, so two introductions shown
                // at once fail here.
                seen.Add(Features().Single(feature => feature.IsActive).Object.Name);
                _driver.Run(0.5f);
                _driver.Click(News.CloseButton);
                return false;
            },
            20
        );
        return string.Join(' ', seen);
    }
}
