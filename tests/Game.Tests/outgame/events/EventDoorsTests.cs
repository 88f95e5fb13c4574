/*
 * Checks that the event list in the camp keeps itself up to date: after a lost connection, when a
 * day turns and when a reward is claimed elsewhere. Each test adds a GenericEventCampList to a
 * scene object, lets time pass through the driver and then reads the guests that the game would
 * present now. Guests and Doors query CampGuestList afresh on each call, so they show the current
 * state and not an earlier one.
 */
using Engine;
using OutGame.Backend;
using Xunit;

public sealed class EventDoorsTests
{
    /// <summary>Otherwise the doors stay away until he comes home from a run.</summary>
    [Fact]
    public void The_camp_asks_for_its_events_until_the_server_answers()
    {
        using var night = new LanternNight(begins: false);
        night.Driver.Server.IsCut = true;
        new SceneObject("camp").Add(new GenericEventCampList());
        // A minute without a line gives no doors. The same list object must go on asking by
        // itself, since nothing opens the camp again after the line is back.
        night.Driver.Run(60);
        Assert.Empty(Doors());
        night.Driver.Server.IsCut = false;
        night.Driver.Run(60);
        Assert.Equal(["Shells", "Lanterns", "Festival"], Doors());
    }

    /// <summary>He may stay in the camp from one day to the next.</summary>
    [Fact]
    public void With_a_new_day_come_its_events()
    {
        // The clock starts 30 seconds before the festival. After 5 seconds it hasn't begun, and
        // after 45 it has been open for 15.
        using var night = new LanternNight(begins: false, clock: new(LanternNight.Begin.AddSeconds(-30)));
        new SceneObject("camp").Add(new GenericEventCampList());
        night.Driver.Run(5);
        Assert.DoesNotContain("Lanterns", Doors());
        night.Driver.Run(40);
        Assert.Contains("Lanterns", Doors());
    }

    /// <summary>The line was gone at its end. He comes back when the festival is over, and has no door to it.</summary>
    [Fact]
    public void A_song_of_the_last_festival_is_paid_in_the_camp()
    {
        // Files, server and clock are made outside both games. The second game can therefore find
        // what the first has left on the disk, and the server still knows the song.
        var files = new ForgetfulFiles();
        var clock = new WallClock(LanternNight.Begin.AddHours(1));
        using var server = new OwnServer(clock, isForDevelopers: true);
        using (var night = new LanternNight(begins: false, files, server, clock))
        {
            GenericEventStatus festival = night
                .Driver.Ask(static ct => BackendClients.GenericEvent.GetActiveEventsAsync(ct, forceRefresh: true))
                .events.Find(static one => one.resourceId == MoonFestivalRules.ResourceId);
            var song = new MoonFestivalRunClient();
            night.Driver.Ask(_ =>
                song.BeginAsync(festival, night.Driver.Content.Get<MoonCollectSettings>("moon-collect"), 0, 1)
            );
            // Five minutes pass on the shared clock between the beginning of the song and its end.
            clock.Begin += TimeSpan.FromMinutes(5);
            // The result is only prepared, and the game closes right after it without waiting for
            // a payment.
            song.PrepareFinish(EventRunEnd.Completed, 300, 900);
        }
        // A month later the festival is over, so the camp must settle the song without a door to
        // it.
        clock.Begin = LanternNight.Begin.AddDays(30);
        using var later = new LanternNight(begins: false, files, server, clock);
        new SceneObject("camp").Add(new GenericEventCampList());
        later.Driver.Run(5);
        InventoryResponse bag = later.Driver.Ask(static ct =>
            BackendClients.Inventory.GetInventoryAsync(forceRefresh: true, ct)
        );
        // The bag has a single entry with the full reward for one song, so it was paid, and not
        // twice.
        Assert.Equal(SongReward.Full(1), Assert.Single(bag.entries).count);
    }

    /// <summary>Who has taken yesterday's would go on reading that he has it.</summary>
    [Fact]
    public void With_a_new_day_comes_the_next_gift_of_the_border()
    {
        // The clock starts 30 seconds before the border's next day. The first 5 seconds stay in
        // the old day, and the 40 after them lead 15 seconds into the new one.
        using var game = new SummonGame("ground", clock: new(WallClock.SomeDay.AddHours(12).AddSeconds(-30)));
        new SceneObject("camp").Add(new GenericEventCampList());
        BorderBlockadeService border = BorderBlockadeService.Instance;
        string season = game.Driver.Ask(ct => border.GetActiveEventsAsync(forceRefresh: true, ct)).seasons[0].eventId;
        // Today's gift is taken before the popup opens, so its button is hidden at first. The
        // popup stays open over the change of day, and the button must return without opening it
        // again.
        game.Driver.Ask(ct => border.ClaimDailyBonusAsync(season, ct));
        PopupCanvasManager.Instance.OpenBorderBlockadeRewardPopup();
        game.Driver.Run(5);
        RaidBonusRow gift = Popups.Get<BorderBlockadeRewardPopupUI>().dailyBonus;
        Assert.False(gift.claim.IsActive);
        game.Driver.Run(40);
        Assert.True(gift.claim.IsActive);
    }

    /// <summary>Wherever he takes it: at the event's page, or on another screen that asks the server.</summary>
    [Fact]
    public void Who_has_taken_the_gift_sees_no_dot_at_its_door()
    {
        using var night = new LanternNight(begins: false);
        new SceneObject("camp").Add(new GenericEventCampList());
        night.Driver.Run(5);
        Assert.True(Lanterns().HasNews);
        string eventId = night.Told.eventId;
        // The gift is claimed straight from the backend client, past the page of the event. The
        // list must learn of it from the answer.
        night.Driver.Ask(ct =>
            BackendClients.GenericEvent.ClaimRewardAsync(
                new()
                {
                    eventId = eventId,
                    rewardKind = EventRewardKind.Login,
                    idempotencyKey = "key",
                },
                ct
            )
        );
        Assert.False(Lanterns().HasNews);

        static CampGuest Lanterns() => Guests().Single(static guest => guest.Title == "Lanterns");
    }

    static IEnumerable<CampGuest> Guests() => Game.Own<CampGuestList>().Present(DailyResetPolicy.NowUtcMs);

    static string[] Doors() => [.. Guests().Select(static guest => guest.Title)];
}
