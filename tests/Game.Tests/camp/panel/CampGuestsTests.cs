/*
 * Puts guests into the camp's guest list and checks which doors the camp panel shows for them,
 * under which texts and for how long. The constructor signs in, opens the camp and empties the
 * list of every kind, so a test starts with no guest. A test then fills one kind at a time with
 * Expect, which replaces what that kind had before, lets game time pass through the driver, and
 * reads the result with Guests or Labels. Doors in the closed drawer are not among those results,
 * so some tests open it first.
 */
using Engine;
using Xunit;

/// <summary>Raids, events, summons and offers, which have a door only for a while.</summary>
public sealed class CampGuestsTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly CampDoors _camp;

    public CampGuestsTests()
    {
        _driver.SignIn();
        _camp = _driver.Open<CampDoors>();
        _driver.Run(0.1f);
        foreach (CampGuest.Kind kind in Enum.GetValues<CampGuest.Kind>())
            Game.Own<CampGuestList>().Set(kind, []);
    }

    /// <summary>
    /// Looked up on first use and then kept. Inactive objects are searched too, so the lookup
    /// doesn't depend on the panel being switched on.
    /// </summary>
    CampPanelController Panel => field ??= _driver.Find<CampPanelController>(alsoInactive: true);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void One_guest_of_each_kind_has_its_own_place_and_the_others_wait_in_the_drawer()
    {
        // 2.1 hours are written as 2 hours 6 minutes, and 100 hours as 4 days 4 hours.
        Expect(
            Guest(CampGuest.Kind.Offer, "", TimeSpan.FromHours(2.1)),
            Guest(CampGuest.Kind.Offer, "", TimeSpan.FromHours(100))
        );
        // The first summon takes the place of its kind and the drawer shows numbers 2 to 5, so 6
        // and 7 get no label even when it is open.
        Expect([.. Enumerable.Range(1, 7).Select(static number => Guest(CampGuest.Kind.Summon, $"<b>{number}"))]);
        Expect(Guest(CampGuest.Kind.Raid, "Tide") with { HasNews = true });
        // Offers without a name say how long they stay.
        Assert.Equal(["<b>1", "2시간 6분", "Tide"], Labels());
        Panel.drawer.SetMenuDrawerOpen(open: true, playSfx: false);
        Assert.Equal(["<b>1", "2시간 6분", "Tide", "<b>2", "<b>3", "<b>4", "<b>5", "4일 4시간"], Labels());
        // Index 2 is Tide, the guest that was given news.
        Assert.True(Guests()[2].button.IsPinVisible);
    }

    /// <summary>Somebody who wants to hear of no offer today finds its time in the colour of reminders.</summary>
    [Fact]
    public void Offers_that_were_silenced_today_have_another_colour()
    {
        Expect(
            Guest(CampGuest.Kind.Offer, "", TimeSpan.FromHours(2.1)) with
            {
                SilencedOn = DailyResetPolicy.DayKey(),
            },
            Guest(CampGuest.Kind.Offer, "", TimeSpan.FromHours(100)) with
            {
                SilencedOn = "2020-01-01",
            }
        );
        // The second offer waits in the drawer, so without this only one door would be found.
        Panel.drawer.SetMenuDrawerOpen(open: true, playSfx: false);
        List<CampGuestDoor> offers = Guests();
        Assert.Equal(2, offers.Count);
        Assert.NotNull(offers[0].label.color);
        Assert.Null(offers[1].label.color);
    }

    [Fact]
    public void A_new_offer_without_a_name_says_in_the_players_language_that_it_is_new()
    {
        Game.Of<Texts>().Language = "de";
        // Without a stay the guest has 0 as its end, so there is no remaining time to write in
        // place of the name.
        Expect(Guest(CampGuest.Kind.Offer, "") with { IsNew = true });
        Assert.Contains("NEU", Labels());
    }

    [Fact]
    public void Whoever_comes_for_a_while_leaves_on_time_and_moves_nobody()
    {
        int opened = 0;
        Expect(Guest(CampGuest.Kind.Offer, "Sale"));
        Expect(Guest(CampGuest.Kind.Raid, "Tide", TimeSpan.FromSeconds(3), () => opened++));
        // Stops 0.1 s before the raid ends, so its door can still be clicked.
        _driver.Run(2.9f);
        _driver.Click(Guests().Find(static guest => guest.label.Value == "Tide").button.button);
        Assert.Equal((1, 2), (opened, Guests().Count));
        CampGuestDoor offer = Guests().Find(static guest => guest.label.Value == "Sale");
        float place = TopOf(offer);
        // Must show after a single step, while the raid is still there: Sale, Tide and Moon make
        // 3.
        Expect(Guest(CampGuest.Kind.Event, "Moon", TimeSpan.FromSeconds(0.1)));
        _driver.Step();
        Assert.Equal((place, 3), (TopOf(offer), Guests().Count));
        // Carries the clock past the end of both the event and the raid. The sale has to keep the
        // height measured while others stood beside it.
        _driver.Run(0.2f);
        Assert.Equal((place, "Sale"), (TopOf(offer), Assert.Single(Labels())));

        static float TopOf(CampGuestDoor door) => door.Object.Get<Box>().AreaOnCanvas.Most.Y;
    }

    [Fact]
    public void Whose_time_ends_behind_another_screen_is_told_too()
    {
        int ended = 0;
        Expect(Guest(CampGuest.Kind.Raid, "Tide", TimeSpan.FromSeconds(1)) with { Ended = () => ended++ });
        // The raid's 1 s runs out during the 2 s in which the panel is off. The count of 1 shows
        // that the end is reported, and not a second time once the panel is back.
        Panel.Object.IsOn = false;
        _driver.Run(2);
        Panel.Object.IsOn = true;
        _driver.Run(2);
        Assert.Equal(1, ended);
        Assert.DoesNotContain("Tide", Labels());
    }

    [Fact]
    public void A_dot_that_was_seen_in_the_drawer_stays_so_when_another_guest_leaves()
    {
        CampGuest[] summons =
        [
            .. Enumerable.Range(1, 3).Select(static i => Guest(CampGuest.Kind.Summon, $"{i}") with { HasNews = true }),
        ];
        Expect(summons);
        _driver.Step();
        Assert.True(Panel.drawer.dot.IsActive);
        Panel.drawer.SetMenuDrawerOpen(open: true, playSfx: false);
        _driver.Step();
        Panel.drawer.SetMenuDrawerOpen(open: false, playSfx: false);
        // The same records come again, still with news, but without the second. The dot must stay
        // off because the third was already seen while the drawer was open.
        Expect(summons[0], summons[2]);
        _driver.Step();
        Assert.False(Panel.drawer.dot.IsActive);
    }

    [Fact]
    public void Guests_stand_in_their_order_also_after_the_window_was_narrow()
    {
        CampGuest[] summons = [.. Enumerable.Range(1, 3).Select(static i => Guest(CampGuest.Kind.Summon, $"{i}"))];
        Expect(summons);
        Expect(Guest(CampGuest.Kind.Event, "Moon"));
        Expect(Guest(CampGuest.Kind.Offer, "Sale"));
        Expect(Guest(CampGuest.Kind.Raid, "Tide"));
        Show(1280, 720);
        // Copied at once, because Labels reads each text only when it is enumerated and would
        // otherwise give whatever the doors say later.
        string[] order = [.. Labels()];
        Assert.Equal(6, order.Length);
        // The third summon leaves before the window narrows and returns after it is wide again, so
        // its door has to go back between the others and not to the end.
        Expect(summons[..2]);
        Show(540, 960);
        Show(1280, 720);
        Expect(summons);
        Assert.Equal(order, Labels());

        void Show(int width, int height)
        {
            _driver.Game.Screens.Window = new CanvasFit(width, height).Window;
            _driver.Run(0.1f);
        }
    }

    [Fact]
    public void Raids_wait_for_the_third_stage_and_summons_dont()
    {
        Expect(Guest(CampGuest.Kind.Summon, "Kaen"));
        Expect(Guest(CampGuest.Kind.Raid, "Tide"));
        // Stages count from zero here: 1 is the second, 2 the third.
        _camp.Show(1);
        Assert.Equal(["Kaen"], Labels());
        _camp.Show(2);
        Assert.Equal(["Kaen", "Tide"], Labels());
    }

    /// <summary>Tells the camp of all guests of one kind.</summary>
    static void Expect(params CampGuest[] guests) => Game.Own<CampGuestList>().Set(guests[0].Subject, guests);

    /// <param name="stays">Left out, for ever.</param>
    static CampGuest Guest(CampGuest.Kind kind, string name, TimeSpan? stays = null, Action? open = null) =>
        new(
            kind,
            name,
            Game.Of<PictureBook>()["icons/raid-coin"],
            stays is { } time ? DailyResetPolicy.NowUtcMs + (long)time.TotalMilliseconds : 0,
            open ?? (static () => { })
        );

    List<CampGuestDoor> Guests()
    {
        var all = new List<CampGuestDoor>();
        Panel.Object.GetAllInChildren(all);
        // A door may exist without a guest, and such a door would spoil the counts and the labels.
        all.RemoveAll(static door => door.Guest is null);
        return all;
    }

    IEnumerable<string> Labels() => Guests().Select(static guest => guest.label.Value);
}
