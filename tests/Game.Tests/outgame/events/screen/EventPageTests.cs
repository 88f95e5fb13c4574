/*
 * Drives the page of the lantern event in a running game: what it shows, how it claims gifts, and
 * how it adapts to other events, windows and a cut line. Most tests call Open, which binds the
 * page to the status of LanternNight and the harvest-lanterns resources, opens it and lets a
 * second pass. After that the order is to tap, let the driver run and then read the page, since
 * answers arrive only while the game runs. Some tests bind again to put another status or another
 * look under the page that is already there.
 */
using System.Numerics;
using System.Reflection;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

public sealed class EventPageTests : IDisposable
{
    /// <summary>
    /// DeclaredOnly leaves out what the base classes declare, so that just the page's own
    /// properties are looked at.
    /// </summary>
    const BindingFlags OfPage = BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly;
    static readonly Color _black = new(0, 0, 0);

    readonly LanternNight _night = new(begins: false);

    static Box Frame => Popups.Get<GenericEventPopupUI>().Object.Find("contentRoot/frame").Get<Box>();
    static EventGiftRow Login => RowOf(EventRewardKind.Login);
    static EventGiftRow ForRun => RowOf(EventRewardKind.Participation);
    GameDriver Driver => _night.Driver;

    public void Dispose() => _night.Dispose();

    [Fact]
    public void It_says_what_the_event_gives()
    {
        GenericEventPopupUI page = Open();
        GenericEventStatus told = _night.Told;
        Assert.Equal("Harvest Lanterns", page.titleText.Value);
        Assert.Equal("0", page.corners.ownedText.Value);
        Assert.Equal($"{told.loginAmount}", Login.amount.Value);
        Assert.Equal($"{told.participationAmount}", ForRun.amount.Value);
        Assert.Equal($"0 / {told.dailyDropCap}", page.drops.count.Value);
        Assert.Equal("From foes today", page.drops.title.Value);
        Assert.Equal("A Challenge Mode run", ForRun.label.Value);
        // Inactive children are searched as well, so the text is found even if its object is off.
        Assert.Equal("Not yet", ForRun.claim.Object.GetInChildren<Text>(alsoInactive: true).Value);
        Assert.True(Login.claim.isPressable);
        Assert.False(ForRun.claim.isPressable);
        Assert.False(page.minigame.Object.IsOn);
        // What came from the server leaves the signs of the buttons alone.
        Assert.Equal(
            Driver.Content.Get<Picture>("icons/close"),
            page.closeButton.Object.Find("icon")?.Get<Image>()?.picture
        );
    }

    [Fact]
    public void In_each_language_the_frame_has_room_for_what_an_event_is_about()
    {
        Text about = Open().descriptionText;
        Texts texts = Game.Of<Texts>();
        Vector2 room = about.Object.Get<Box>().Size;
        // Every language is paired with every event, since a text that fits in one can be too wide
        // in another. The width is compared, not the height.
        foreach (string language in texts.Languages)
        foreach (GenericEventResources resources in Driver.Content.All<GenericEventResources>())
        {
            texts.Language = language;
            about.Value = resources.GetDescription();
            Assert.True(about.SizeIn(room).X <= room.X, $"{language}: {about.Value}");
        }
    }

    /// <summary>Texts that don't know how large the frame is grow out of their places.</summary>
    [Fact]
    public void Beside_its_people_the_frame_says_how_much_larger_it_is()
    {
        // A window of 16 to 9: 1920 * 16 / 9 is 3413, and from -1166 on its middle lies at about
        // 540. It is set before Open, so the page is wide from the start.
        Driver.Game.Screens.Window = new(new(-1166, 0), new(3413, 1920));
        GenericEventPopupUI page = Open();
        Assert.Equal(Frame.Object.LocalScale.X, Frame.Object.Get<WhenWide>().Scale);
    }

    [Fact]
    public void Closed_while_it_opens_it_still_shows_its_people_the_next_time()
    {
        GenericEventPopupUI page = Bind();
        page.Open();
        // No time has run since Open, so the page is closed before its opening could end.
        UIManager.Instance.ForceCloseAll();
        page.Open();
        Driver.Run(1);
        // Exactly one child: the people are neither missing nor put there a second time.
        Assert.Single(page.scenePlace.Object.Children);
    }

    [Fact]
    public void A_tap_brings_the_gift_also_while_the_page_is_closed()
    {
        GenericEventPopupUI page = Open();
        string gift = $"{_night.Told.loginAmount}";
        // The answer takes 3 seconds, while the four short runs below add up to 2. What is read
        // until then is shown without the server.
        Driver.Server.DelaySeconds = 3;
        Driver.Click(Login.claim);
        Driver.Run(0.5f);
        Assert.Equal(gift, page.corners.ownedText.Value);
        Assert.True(Login.done.Object.IsOn);
        Assert.True(Popups.Get<RewardPopup>().IsOpen);
        Driver.Click(Popups.Get<RewardPopup>().confirmButton);
        Driver.Run(0.5f);
        Driver.Click(page.closeButton);
        Driver.Run(0.5f);
        // The page still waits for the same answer and asks nothing new.
        int asked = Driver.Server.Calls.Count;
        page.Open();
        Driver.Run(0.5f);
        Assert.Equal(gift, page.corners.ownedText.Value);
        Assert.True(Login.done.Object.IsOn);
        Assert.Equal(asked, Driver.Server.Calls.Count);
        Driver.Run(3);
        Assert.Equal(gift, page.corners.ownedText.Value);
        // With the answer in, the bag and the page must agree: the gift is neither lost nor added
        // twice.
        Assert.Equal(gift, $"{ItemManager.Instance.GetItemCount((ItemIDType)_night.Lantern.itemID)}");
        // One call in all, although the page was closed and opened again while the claim was under
        // way.
        Assert.Single(Driver.Server.Calls, static call => call.Function == "gameGenericEventClaimReward");
    }

    [Fact]
    public void A_gift_that_was_taken_on_another_device_says_so()
    {
        GenericEventPopupUI page = Open();
        // Claims straight at the backend, past the page, which therefore still offers a gift that
        // is already given. The key "elsewhere" makes it a claim of its own and not another try of
        // the page's claim.
        Driver.Ask(ct =>
            BackendClients.GenericEvent.ClaimRewardAsync(
                new()
                {
                    eventId = _night.Told.eventId,
                    rewardKind = "login",
                    idempotencyKey = "elsewhere",
                },
                ct
            )
        );
        Driver.Click(Login.claim);
        Driver.Run(1);
        Assert.Equal("You've already claimed this on another device.", Driver.Message);
        // A tap opens the reward popup before the answer is there, so it has to be gone again once
        // the server says that the gift was taken elsewhere.
        Assert.False(Popups.Get<RewardPopup>().IsOpen);
        Assert.True(Login.done.Object.IsOn);
    }

    [Fact]
    public void A_claim_that_fails_can_be_tapped_again()
    {
        GenericEventPopupUI page = Open();
        Driver.Server.IsCut = true;
        Driver.Click(Login.claim);
        // The wait is long because the message comes only when the client has given up on the cut
        // line.
        Driver.StepUntil(() => Driver.Message == "Please check your connection.", maxSeconds: 60);
        Driver.Run(0.5f);
        // Nobody reads any longer that he has received the gift.
        Assert.False(Popups.Get<RewardPopup>().IsOpen);
        // The gift was added to the balance at the tap and has to be taken off again.
        Assert.Equal("0", page.corners.ownedText.Value);
        Assert.True(Login.claim.isPressable);
        Driver.Server.IsCut = false;
        // The second tap goes to the same open page; the failed claim must not block it.
        Driver.Click(Login.claim);
        Driver.Run(1);
        Assert.Equal($"{_night.Told.loginAmount}", page.corners.ownedText.Value);
    }

    /// <summary>Else he would look for a fault in his connection, and be offered the gift for ever.</summary>
    [Fact]
    public void After_a_refusal_it_reads_what_there_is()
    {
        Open();
        // The line works here and the server itself refuses, so the message must differ from the
        // one for a bad connection.
        Driver.Server.Instead = new Dictionary<string, string>
        {
            ["gameGenericEventClaimReward"] = """{"ok":false,"error":{"code":"FAILED_PRECONDITION"}}""",
        };
        // Counted just before the tap, so that earlier reads don't matter: the refusal must lead
        // to exactly one more.
        int before = Reads();
        Driver.Click(Login.claim);
        Driver.Run(1);
        Assert.Equal(("The reward couldn't be claimed.", before + 1), (Driver.Message, Reads()));

        int Reads() => Driver.Server.Calls.Count(static call => call.Function == "gameGenericEventGetActiveEvents");
    }

    [Fact]
    public void What_it_knows_stays_until_the_server_is_silent_and_it_can_ask_again()
    {
        GenericEventPopupUI page = Open();
        // Without the cached answer the page has to ask the server again when it opens, and the
        // line is cut by then.
        BackendClients.GenericEvent.InvalidateActiveEventsCache();
        page.Close();
        Driver.Run(1);
        Driver.Server.IsCut = true;
        page.Open();
        Driver.StepUntil(() => page.IsActive, maxSeconds: 1);
        // The question is still under way, and the sections show what was known before.
        Assert.True(page.today.IsActive);
        Driver.StepUntil(() => page.faces.Shown == ListFace.Offline, maxSeconds: 60);
        // Once the page shows that it is offline, the old sections must not be seen beside that
        // face.
        Assert.False(page.today.IsActive);
        Driver.Server.IsCut = false;
        Driver.Run(0.5f);
        Driver.Click(page.faces.retry);
        Driver.StepUntil(() => page.today.IsActive, maxSeconds: 5);
    }

    /// <summary>Otherwise the server would offer a gift that nobody can take.</summary>
    [Fact]
    public void It_has_a_row_for_each_kind_of_gift()
    {
        // Reads the constants of EventRewardKind by reflection, so a new kind fails here until
        // both the page and EventGift.AllOf know it. The sequences are compared item by item, so
        // their order counts too.
        IEnumerable<object> kinds = typeof(EventRewardKind)
            .GetFields()
            .Select(static kind => kind.GetRawConstantValue());
        Assert.Equal(kinds, Popups.Get<GenericEventPopupUI>().Gifts.Select(static row => row.kind));
        Assert.Equal(kinds, EventGift.AllOf(new()).Select(static gift => gift.Kind));
    }

    [Fact]
    public void Others_find_the_parts_of_both_pages_by_their_names()
    {
        // A property without a setter stands for a part of the page. If it gives null, its object
        // isn't found, as after a change of its name.
        foreach (PopupUI page in (PopupUI[])[Popups.Get<GenericEventPopupUI>(), Popups.Get<ShellCollectEventPopupUI>()])
        foreach (PropertyInfo part in page.GetType().GetProperties(OfPage).Where(static one => !one.CanWrite))
            Assert.NotNull(part.GetValue(page));
        // loginButton and frameRect are second ways to parts that the rows and the frame lead to
        // as well; both ways must end at the same object.
        Assert.Same(Login.claim, Popups.Get<GenericEventPopupUI>().loginButton);
        Assert.Same(Frame, Popups.Get<GenericEventPopupUI>().frameRect);
    }

    [Fact]
    public void It_leads_to_its_own_shelf_of_the_exchange_and_back()
    {
        GenericEventPopupUI page = Open();
        Driver.Click(page.exchangeButton);
        Driver.StepUntil(static () => Popups.Get<ExchangePopupUI>().Selected?.PageId == "lanterns", maxSeconds: 5);
        Driver.Run(1);
        // Escape may close just the exchange on top. The event page below stays open and must
        // become the current popup again.
        Driver.Press(Key.Escape);
        Driver.Run(1);
        Assert.Equal((false, true), (Popups.Get<ExchangePopupUI>().IsOpen, page.IsOpen));
        Assert.Same(page, UIManager.Instance.CurrentOpenPopup);
    }

    /// <summary>Else he believes that the event is over, and his lanterns are worth nothing.</summary>
    [Fact]
    public void Without_a_line_nobody_reads_that_the_exchange_is_over()
    {
        GenericEventPopupUI page = Open();
        // The line is cut only after Open, so the page has its status and just the exchange is
        // left without an answer.
        Driver.Server.IsCut = true;
        Driver.Click(page.exchangeButton);
        // Any message ends the wait, so a wrong one fails the comparison below with its words
        // instead of running into the time limit.
        Driver.StepUntil(() => Driver.Message.Length > 0, maxSeconds: 60);
        Assert.Equal(("Please check your connection.", true), (Driver.Message, page.IsOpen));
    }

    [Fact]
    public void With_the_event_its_gifts_end()
    {
        GenericEventPopupUI page = Open();
        GenericEventStatus status = _night.Told;
        // The event ends in 3 seconds. After the first second the gift can still be taken; after 1
        // + 3 = 4 seconds it is over.
        status.endsAtUtcMs = DailyResetPolicy.NowUtcMs + 3000;
        // From here on the client gives back this very status, so a read by the page can't replace
        // the end that was just set.
        BackendClients.SetGenericEvent(new StillServer(status));
        page.Bind(status, Driver.Content.Get<GenericEventResources>("harvest-lanterns"), DailyResetPolicy.NowUtcMs);
        page.Open();
        Driver.Run(1);
        Assert.True(Login.claim.isPressable);
        Driver.Run(3);
        Assert.Equal(("Ended", false), (page.corners.remainingText.Value, Login.claim.isPressable));
    }

    [Fact]
    public void It_closes_for_another_channel()
    {
        GenericEventPopupUI page = Open();
        ReleaseChannelContext.ApplyFromDto(new() { releaseChannel = "qa" });
        // Nothing here closes the page; it has to notice the change of channel by itself within
        // this time.
        Driver.Run(1.5f);
        Assert.False(page.IsOpen);
    }

    [Fact]
    public void Each_section_that_an_event_lacks_makes_its_frame_lower()
    {
        GenericEventPopupUI page = Open();
        GenericEventStatus status = SomeLanterns();
        // All four sections are shown first, because the sizes below are measured on the full
        // page.
        Show(sections: 4);
        float whole = Frame.size.Y,
            gift = Login.Object.Get<Box>().size.Y,
            gauge = page.drops.Object.Get<Box>().size.Y;
        // The index is the number of sections left. The gauge of the drops serves as the measure
        // for the minigame too, and the login row for both gifts. With 2 sections, for example,
        // both gauges are gone and both gifts remain: whole - 2 * gauge.
        float[] heights =
        [
            whole - 2 * gauge - 2 * gift,
            whole - 2 * gauge - gift,
            whole - 2 * gauge,
            whole - gauge,
            whole,
        ];
        // Counts down, so that each round takes one section from a page that has just shown it:
        // minigame, drops, run, login.
        for (int sections = 4; sections >= 0; sections--)
        {
            Show(sections);
            Assert.Equal(heights[sections], Frame.size.Y);
            Assert.Equal(sections > 0, Login.Object.IsOn);
            Assert.Equal(sections > 1, ForRun.Object.IsOn);
            Assert.Equal(sections > 2, page.drops.Object.IsOn);
            Assert.Equal(sections > 3, page.minigame.Object.IsOn);
        }
        // The look of another event is refused with an exception rather than shown with this
        // status.
        Assert.Throws<ArgumentException>(() =>
            page.Bind(status, Driver.Content.Get<GenericEventResources>("moon-collect"), 0)
        );

        // Turns on the first sections in the order login, run, drops, minigame: 2 gives both gifts
        // and no gauge. The same status is changed and bound again, and one step lets the page
        // take it in before its sizes are read.
        void Show(int sections)
        {
            status.loginEnabled = sections > 0;
            status.participationEnabled = sections > 1;
            status.monsterDropEnabled = sections > 2;
            status.minigameEnabled = sections > 3;
            page.Bind(status, Driver.Content.Get<GenericEventResources>("harvest-lanterns"), DailyResetPolicy.NowUtcMs);
            Driver.Step();
        }
    }

    [Fact]
    public void Beside_its_people_it_is_larger_and_keeps_its_height_when_the_window_grows_narrow()
    {
        GenericEventPopupUI page = Open();
        Screens screens = Driver.Game.Screens;
        Area narrow = screens.Window;
        float scale = Frame.Object.LocalScale.X;
        // CanvasFit turns a screen of 1280 by 720 into the window that the canvas has on it, which
        // is wide.
        screens.Window = new CanvasFit(1280, 720).Window;
        Driver.Run(0.1f);
        // With a single section the frame gets another height while the window is wide, and that
        // is the height which has to last.
        GenericEventStatus status = SomeLanterns();
        status.loginEnabled = true;
        page.Bind(status, Driver.Content.Get<GenericEventResources>("harvest-lanterns"), DailyResetPolicy.NowUtcMs);
        Driver.Run(0.1f);
        // In the wide window the frame is over 1.2 times as large and begins right of 540, where
        // its middle lies in the narrow one, which leaves room beside it.
        Assert.True(Frame.Object.LocalScale.X > scale * 1.2f && Frame.AreaOnCanvas.Least.X > 540);
        float height = Frame.size.Y;
        screens.Window = narrow;
        Driver.Run(0.1f);
        // Back in the narrow window the scale is 1.25, but the height from the last Bind stays.
        Assert.Equal((height, 1.25f), (Frame.size.Y, Frame.Object.LocalScale.X));
        // The last argument is the number of decimals, so small errors of rounding don't count.
        Assert.Equal(540, Frame.AreaOnCanvas.Middle.X, 1);
    }

    [Fact]
    public void An_event_changes_pictures_and_texts_and_the_next_one_finds_them_as_they_were()
    {
        GenericEventPopupUI page = Open();
        Image picture = page.titleText.Object.Parent.Get<Image>(); // The ribbon.
        Picture before = picture.picture;
        GenericEventResources lanterns = Driver.Content.Get<GenericEventResources>("harvest-lanterns");
        GenericEventStatus status = SomeLanterns();
        // The id changes together with the resources, since BlackEvent is called "other".
        status.resourceId = "other";
        page.Bind(status, BlackEvent(lanterns.currencyItem), DailyResetPolicy.NowUtcMs);
        // BlackEvent's pattern filled in: {currencyName} gives Lantern, {balance} 0, {value} e and
        // {minigameWeek} 1.
        Assert.Equal("Lantern 0 e, 1", page.titleText.Value);
        Assert.Equal(_black, page.titleText.color);
        Assert.Equal(lanterns.currencyItem.itemIcon, picture.picture);
        Assert.Equal(_black, picture.tint);
        status.resourceId = lanterns.resourceId;
        page.Bind(status, lanterns, DailyResetPolicy.NowUtcMs);
        Assert.Equal("Harvest Lanterns", page.titleText.Value);
        // The title has no colour set when no event changes it, so null shows that the black is
        // gone and not just painted over.
        Assert.Null(page.titleText.color);
        Assert.Equal(before, picture.picture);
        Assert.Equal(Color.White, picture.tint);
    }

    [Fact]
    public void Each_event_changes_only_parts_that_the_page_has()
    {
        GenericEventPopupUI page = Popups.Get<GenericEventPopupUI>();
        // All looks in the content are bound to the same page one after the other; a path that
        // leads to no fitting part would leave an error in the log.
        foreach (GenericEventResources look in Driver.Content.All<GenericEventResources>())
            Bind(look);
        Assert.Empty(Driver.Log.Errors);
        GenericEventResources wrong = BlackEvent(_night.Lantern);
        // Points the change of a picture at the title, which is a text. The page must report that
        // path once and go on.
        wrong.popupImages[0].path = wrong.popupTexts[0].path;
        Bind(wrong);
        Assert.Contains("contentRoot/frame/title/title", Assert.Single(Driver.Log.Errors), StringComparison.Ordinal);
        Driver.Log.Errors.Clear();

        // Id and currency are taken from the look itself, so that the status and its resources
        // agree.
        void Bind(GenericEventResources look) =>
            page.Bind(
                new() { resourceId = look.resourceId, currencyItemId = $"{look.currencyItem.itemID}" },
                look,
                DailyResetPolicy.NowUtcMs
            );
    }

    /// <summary>
    /// Single throws if a kind has no row or more than one.
    /// </summary>
    static EventGiftRow RowOf(string kind) => Popups.Get<GenericEventPopupUI>().Gifts.Single(row => row.kind == kind);

    /// <summary>
    /// Leaves the sections unset, so that a test turns on those it needs. Each call gives a new
    /// object, which may be changed freely.
    /// </summary>
    static GenericEventStatus SomeLanterns() =>
        new()
        {
            eventId = "e",
            resourceId = "harvest_lanterns",
            currencyItemId = "2050",
            active = true,
        };

    /// <summary>Its ribbon and its title are black.</summary>
    static GenericEventResources BlackEvent(Item currency) =>
        new()
        {
            resourceId = "other",
            description = null,
            dropDescription = null,
            currencyItem = currency,
            popupImages =
            [
                new()
                {
                    // The path leads from the root of the page to the ribbon, the parent of the
                    // title. Its picture becomes the icon of the currency.
                    path = "contentRoot/frame/title",
                    useCurrencyIcon = true,
                    color = _black,
                },
            ],
            popupTexts =
            [
                new()
                {
                    path = "contentRoot/frame/title/title",
                    overrideText = true,
                    text = "{currencyName} {balance} {value}, {minigameWeek}",
                    overrideColor = true,
                    color = _black,
                },
            ],
        };

    /// <summary>
    /// The second of game time lets the opening end, so that tests can tap and read at once.
    /// </summary>
    GenericEventPopupUI Open()
    {
        GenericEventPopupUI page = Bind();
        page.Open();
        Driver.Run(1);
        return page;
    }

    /// <summary>
    /// Binds without opening, for tests that need to open the page themselves.
    /// </summary>
    GenericEventPopupUI Bind()
    {
        GenericEventPopupUI page = Popups.Get<GenericEventPopupUI>();
        page.Bind(
            _night.Told,
            Driver.Content.Get<GenericEventResources>("harvest-lanterns"),
            DailyResetPolicy.NowUtcMs
        );
        return page;
    }

    /// <summary>Always says the same.</summary>
    sealed class StillServer(GenericEventStatus status) : IGenericEventBackendClient
    {
        /// <summary>
        /// Pays no heed to forceRefresh and hands out the same status object at each call, while
        /// the time of the server is read anew.
        /// </summary>
        public Task<GenericEventResponse> GetActiveEventsAsync(CancellationToken ct, bool forceRefresh) =>
            Task.FromResult(
                new GenericEventResponse
                {
                    ok = true,
                    events = [status],
                    serverNowUtcMs = DailyResetPolicy.NowUtcMs,
                }
            );

        public void InvalidateActiveEventsCache() { }

        /// <summary>
        /// Claims and runs have no answer here, so a test that strays into them fails with an
        /// exception.
        /// </summary>
        public Task<GenericEventResponse> ClaimRewardAsync(GenericEventRequest request, CancellationToken ct) =>
            throw new NotSupportedException();

        public Task<GenericEventResponse> BeginRunAsync(GenericEventRequest request, CancellationToken ct) =>
            throw new NotSupportedException();

        public Task<GenericEventResponse> SettleRunAsync(GenericEventRequest request, CancellationToken ct) =>
            throw new NotSupportedException();
    }
}
