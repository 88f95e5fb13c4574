/*
 * Opens the camp's panel on its own and checks its doors: which are seen at each stage, which wear
 * a dot, what they open and how they move. CampDoors.Show sets the stage that is cleared, and the
 * drawer decides whether some of the doors are hidden. The table of stages feeds Expected, while
 * Seen reads the same names from the panel, so the two can be compared after any change. One test
 * makes thousands of random changes through Change; another uses Listeners to count who is still
 * subscribed to the services.
 */
using System.Numerics;
using System.Reflection;
using Engine;
using Xunit;

/// <summary>The camp with every door that it will ever have.</summary>
public sealed class CampDoorsTests : IDisposable
{
    /// <summary>The stage that must be cleared, from 0.</summary>
    static readonly Dictionary<string, int> _opensAfter = new()
    {
        ["shopBtn"] = -1,
        ["questBtn"] = -1,
        ["exchangeBtn"] = -1,
        ["equipInventoryBtn"] = -1,
        ["postBtn"] = -1,
        ["dictBtn"] = -1,
        ["inventoryBtn"] = -1,
        ["dailyAttendanceBtn"] = 0,
        ["astraBtn"] = -1,
        ["membershipBtn"] = 2,
        ["passBtn"] = 2,
        ["eventModeBtn"] = 2,
        ["rankingBtn"] = 2,
        ["stoneBtn"] = 4,
        ["discordBtn"] = int.MaxValue,
    };

    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly CampDoors _camp;

    public CampDoorsTests()
    {
        _driver.SignIn();
        _camp = _driver.Open<CampDoors>();
        _driver.Run(0.1f);
    }

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    /// <summary>
    /// Looked up once and kept. Inactive objects are included, because tests switch the panel off.
    /// </summary>
    CampPanelController Panel => field ??= _driver.Find<CampPanelController>(alsoInactive: true);
    CampDrawer Drawer => Panel.drawer;

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData(-1)]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(4)]
    public void There_are_more_doors_with_each_stage(int cleared)
    {
        // The same stage is checked with the drawer open and closed, as the closed one hides five
        // of the doors.
        _camp.Show(cleared);
        Drawer.SetMenuDrawerOpen(open: true, playSfx: false);
        Assert.Equal(Expected(cleared, isOpen: true), Seen());
        Drawer.SetMenuDrawerOpen(open: false, playSfx: false);
        Assert.Equal(Expected(cleared, isOpen: false), Seen());
    }

    [Fact]
    public void Millions_of_gems_lie_beside_their_icon()
    {
        _camp.Show(4);
        StarGemCount gems = Panel.Object.GetInChildren<StarGemCount>();
        UserCurrencyManager.Instance.ApplyBalancesSnapshotFromServer(new() { ["StarGem"] = 12_345_678 });
        _driver.Run(3);
        // The text is checked first, so that the area measured below is that of all eight digits.
        Assert.Equal("12,345,678", gems.value.Object.Get<Text>().Value);
        Area number = gems.value.Object.Get<Box>().AreaOnCanvas;
        var images = new List<Image>();
        gems.Object.GetAllInChildren(images);
        Area icon = images.Find(static image => image.Object.Name == "icon").Object.Get<Box>().AreaOnCanvas;
        Assert.False(number.Touches(icon));
    }

    [Fact]
    public void A_second_click_on_the_way_out_of_a_screen_opens_no_other()
    {
        _camp.Show(0);
        _driver.Click(Panel.inventoryBtn);
        _driver.Run(0.6f);
        // The place is taken while the screen is open; afterwards the same point belongs to
        // whatever lies beneath.
        Vector2 wayOut = Popups.Get<CollectionUI>().closeButton.Object.Get<Box>().AreaOnCanvas.Middle;
        _driver.Tap(wayOut);
        _driver.Run(0.25f);
        // The second tap comes 0.25 seconds after the first, when the screen is on its way out,
        // and must open nothing. The third shows that a door does lie there: it opens the
        // settings.
        _driver.Tap(wayOut);
        _driver.Run(0.6f);
        Assert.Null(UIManager.Instance.CurrentOpenPopup);
        _driver.Tap(wayOut);
        _driver.Run(0.6f);
        Assert.IsType<SettingsPopupUI>(UIManager.Instance.CurrentOpenPopup);
    }

    /// <summary>The dark behind a popup goes before it does.</summary>
    [Fact]
    public void A_double_click_beside_a_popup_opens_no_door_behind_it()
    {
        _camp.Show(0);
        // Measured before the popup covers the door, so that both taps hit exactly this place.
        Vector2 door = _driver.PlaceOf(Panel.inventoryBtn);
        Popups.Open<AllClearPopup>();
        _driver.Run(1);
        _driver.Tap(door);
        _driver.Run(0.12f);
        // The first tap closes the popup. The second follows after 0.12 seconds, when the dark may
        // be gone already but the popup is not.
        _driver.Tap(door);
        _driver.Run(0.6f);
        Assert.Null(UIManager.Instance.CurrentOpenPopup);
    }

    [Fact]
    public void Whatever_happens_no_door_and_no_dot_lies()
    {
        // The fixed seed repeats the same changes in each run, so a failure can be found again.
        var chance = new Random(7);
        int cleared = -1;
        _camp.Show(cleared);
        for (int i = 0; i < 10_000; i++)
        {
            // One turn in ten sets a new stage from -1 to 5, as the upper bound is excluded. The
            // others draw one of the nine changes, 0 to 8.
            if (chance.Next(10) == 0)
                _camp.Show(cleared = chance.Next(-1, 6));
            else
                Change(chance.Next(9), $"{i}");
            // Once the first lesson has begun, the daily attendance is the only door that may
            // stay, and from stage 0 on. At -1 no door is left.
            Assert.Equal(
                Expected(cleared, Drawer.IsOpen)
                    .Where(door => !Save.Server.deathTutorialStarted || door == "dailyAttendanceBtn"),
                Seen()
            );
            // Each dot is compared with its own source, so a dot that is right by way of another's
            // news would be noticed.
            Assert.Equal(
                (EquipmentNews.HasAny(), Save.NewStones.HasAny, Save.NewItems.HasAny),
                (HasDot(Panel.equipInventoryBtn), HasDot(Panel.stoneBtn), HasDot(Panel.inventoryBtn))
            );
            // A frame passes only after every hundredth change. Doors and dots must therefore be
            // right at once, without waiting for the next frame.
            if (i % 100 == 0)
                _driver.Step();
        }
    }

    [Fact]
    public void A_panel_that_is_off_listens_to_nobody()
    {
        _camp.Show(5);
        object[] services =
        [
            EquipmentManager.Instance,
            Save.NewStones,
            Save.NewItems,
            DailyQuestManager.Instance,
            AstraManager.Instance,
            Game.Own<HeroClaims>(),
            Game.Own<CampGuestList>(),
        ];
        // Makes sure that there was something to remove; otherwise the zero below would prove
        // nothing.
        Assert.True(services.Sum(Listeners) >= services.Length);
        int others = Listeners(UserCurrencyManager.Instance);
        Panel.Object.IsOn = false;
        Assert.Equal(0, services.Sum(Listeners));
        // The currency manager may keep listeners that don't belong to the panel, so it just has
        // to have fewer than before.
        Assert.InRange(Listeners(UserCurrencyManager.Instance), 0, others - 1);
    }

    [Fact]
    public void Each_door_opens_its_screen()
    {
        _camp.Show(9);
        Drawer.SetMenuDrawerOpen(open: true, playSfx: false);
        _driver.Run(1);
        List<CampDoor> doors = [];
        Panel.Object.GetAllInChildren(doors);
        doors.RemoveAll(static door => !door.IsOfPanel);
        // The lower bound keeps the loop from passing with few doors or none.
        Assert.InRange(doors.Count, 15, 100);
        foreach (CampDoor door in doors)
        {
            _driver.Click(door.Object.Get<FixedCanvasButtonBehaviour>().button);
            // The transition has to be over as well, both here and after closing, so that the next
            // click doesn't fall into it.
            _driver.StepUntil(
                static () => UIManager.Instance is { CurrentOpenPopup: not null, IsTransitioning: false },
                maxSeconds: 5
            );
            // A door that names no screen has only to open some popup, which the wait above has
            // proved.
            if (door.opens is { } screen)
                Assert.IsType(screen.Need<PopupUI>().GetType(), UIManager.Instance.CurrentOpenPopup);
            UIManager.Instance.CurrentOpenPopup.Close();
            _driver.StepUntil(
                static () => UIManager.Instance is { CurrentOpenPopup: null, IsTransitioning: false },
                maxSeconds: 5
            );
        }
    }

    [Fact]
    public void A_door_wears_the_dot_that_its_line_names()
    {
        _camp.Show(9);
        _driver.Run(1);
        FixedCanvasButtonBehaviour book = Panel.dictBtn;
        book.Object.Get<CampDoor>().dot = "wishes";
        foreach (bool isWaiting in (bool[])[true, false])
        {
            Game.Own<CampDots>().Set("wishes", isWaiting);
            // No frame is run after the change, so the dot has to follow at once.
            Assert.Equal(isWaiting, HasDot(book));
        }
    }

    /// <summary>The dot must not stay for the whole game.</summary>
    [Fact]
    public void The_arrow_wears_a_dot_until_what_it_points_at_was_seen()
    {
        _camp.Show(9);
        CampDoor book = Panel.dictBtn.Object.Get<CampDoor>();
        book.dot = "wishes";
        book.ShowDot();
        // By then the server has told of all other dots.
        _driver.Run(1);
        // Looking once clears the arrow of whatever waits already, so that the dots below come
        // from "wishes" alone.
        Look();
        // The second round proves that a dot that was seen can come back when something new waits.
        for (int i = 0; i < 2; i++)
        {
            Wait(isWaiting: true);
            Assert.True(Drawer.dot.Object.IsOn);
            Look();
            // "wishes" is still waiting here. The arrow loses its dot because the drawer was
            // opened, not because the matter is settled.
            Assert.False(Drawer.dot.Object.IsOn);
            // Without this the next round would set the same value again and bring no news.
            Wait(isWaiting: false);
        }

        void Wait(bool isWaiting)
        {
            Game.Own<CampDots>().Set("wishes", isWaiting);
            _driver.Run(0.1f);
        }

        // Opens the drawer and closes it again, since the arrow's dot is checked with the drawer
        // closed.
        void Look()
        {
            foreach (bool isOpen in (bool[])[true, false])
            {
                Drawer.SetMenuDrawerOpen(isOpen, playSfx: false);
                _driver.Run(0.1f);
            }
        }
    }

    /// <summary>In a narrow window such a door otherwise lies in the drawer.</summary>
    [Fact]
    public void The_place_that_a_result_has_named_beckons_until_it_was_opened()
    {
        // Set before the camp is shown, so that the doors are laid out for the narrow window from
        // the start.
        _driver.Game.Screens.Window = new(default, new(1080, 1920));
        _camp.Show(9);
        Drawer.SetMenuDrawerOpen(open: false, playSfx: false);
        foreach (ItemIDType won in (ItemIDType[])[ItemIDType.StarSeed, ItemIDType.EventCoin, ItemIDType.PassExp])
            Game.Own<RewardDoors>().Name(DataManager.Instance.ItemDB.GetItemByID((int)won).use);
        foreach (FixedCanvasButtonBehaviour door in (FixedCanvasButtonBehaviour[])[Panel.exchangeBtn, Panel.passBtn])
        {
            // Each homecoming turns to the next named place, the exchange first and the passes
            // second. Switching the panel off and on makes it take up the change.
            GameManager.Instance.Arrival.News.ComeHome();
            Panel.RequestAllPinRefresh();
            Panel.Object.IsOn = false;
            Panel.Object.IsOn = true;
            _driver.Run(0.5f);
            Assert.Equal((true, true, true), (door.Object.IsActive, HasDot(door), Shines(door)));
            // The camp names one of them at each homecoming.
            Assert.False((door == Panel.passBtn ? Panel.exchangeBtn : Panel.passBtn).Object.IsActive);
            _driver.Click(door.button);
            _driver.StepUntil(static () => UIManager.Instance is { CurrentOpenPopup.IsOpen: true }, maxSeconds: 5);
            // Opening the screen ends the rays at once, but the door keeps its place until the
            // next homecoming.
            Assert.Equal((true, false), (door.Object.IsActive, Shines(door)));
            _driver.StepUntil(static () => !UIManager.Instance.IsTransitioning, maxSeconds: 5);
            UIManager.Instance.CurrentOpenPopup.Close();
            _driver.Run(1);
        }
        // The exchange has been opened, so a further homecoming must leave it hidden in the closed
        // drawer.
        GameManager.Instance.Arrival.News.ComeHome();
        _driver.Run(0.1f);
        Assert.False(Panel.exchangeBtn.Object.IsActive);

        static bool Shines(FixedCanvasButtonBehaviour door) => door.Object.Get<NewDoor>().rays.Object.IsOn;
    }

    /// <summary>Without a door to the passes the game doesn't ask for them.</summary>
    [Fact]
    public void The_passes_wear_a_dot_until_all_is_looked_at_and_taken()
    {
        _camp.Show(0);
        Panel.RequestPinRefresh(CampPinTarget.Pass);
        _driver.Run(2);
        // The door to the passes needs stage 2, so even an explicit request must not reach the
        // server at stage 0.
        Assert.DoesNotContain(_driver.Server.Calls, static call => call.Function == "gamePassGetList");
        _camp.Show(2);
        Panel.RequestPinRefresh(CampPinTarget.Pass);
        _driver.Run(2);
        Assert.True(HasDot(Panel.passBtn));
        foreach (
            PassService.BattlePassListEntry pass in _driver.Ask(static _ =>
                PassService.GetBattlePassListAsync(forceRefresh: false)
            )
        )
            PassService.MarkPassDetailViewed(pass.passId);
        // All passes have been viewed now, but that is half of it: the dot stays as long as
        // rewards wait.
        Assert.True(HasDot(Panel.passBtn));
        // Three stages are cleared, and their rewards wait.
        PassService.MarkPendingPassClaimedLevels("stage_clear_main_001", 3, 0);
        // The dot is read again only after the claimed levels were marked, and then both
        // conditions for its going are met.
        Panel.RequestPinRefresh(CampPinTarget.Pass);
        _driver.Run(2);
        Assert.False(HasDot(Panel.passBtn));
    }

    [Fact]
    public void At_rest_the_panel_needs_no_memory()
    {
        // The same measure is taken with the panel on and off. What the rest of the game allocates
        // falls out of the difference, and at most 100 bytes in a second are left to the panel.
        long with = Measure();
        Panel.Object.IsOn = false;
        // The counters are written once a second.
        Assert.InRange(with - Measure(), 0, 100);

        // Of ten seconds the calmest one: others read the server now and then.
        long Measure() =>
            Enumerable
                .Range(0, 10)
                .Min(_ =>
                {
                    // Counts the current thread alone, so work on other threads doesn't disturb
                    // the measure.
                    long before = GC.GetAllocatedBytesForCurrentThread();
                    _driver.Run(1);
                    return GC.GetAllocatedBytesForCurrentThread() - before;
                });
    }

    [Fact]
    public void The_arrow_wears_a_dot_while_something_waits_behind_it()
    {
        // The book lies in the drawer, which is closed at first, so the arrow has to speak for it.
        // Opening the drawer shows the book's own dot, and the arrow needs none.
        Panel.dictBtn.SetPinVisible(true);
        _driver.Step();
        Assert.True(Drawer.dot.IsActive);
        _driver.Click(Drawer.menuDrawerToggleButton);
        Assert.False(Drawer.dot.IsActive);
    }

    [Fact]
    public void A_new_door_that_is_hidden_while_it_pops_up_has_its_size_afterwards()
    {
        // The camp is first shown without the stone door, which opens at 4. Only then is it new at
        // the second call and pops up.
        _camp.Show(2);
        _camp.Show(4);
        NewDoor door = Panel.stoneBtn.Object.Get<NewDoor>();
        _driver.Run(0.05f);
        // Proves that the growth was under way when the panel is hidden; otherwise the last check
        // would pass without it.
        Assert.NotEqual(Vector2.One, door.face.Object.LocalScale);
        Panel.Object.IsOn = false;
        _driver.Run(0.5f);
        Assert.Equal(Vector2.One, door.face.Object.LocalScale);
    }

    [Fact]
    public void What_lies_in_the_drawer_rises()
    {
        Box book = Panel.dictBtn.Object.Get<Box>();
        Group face = Panel.dictBtn.Object.Get<Group>();
        _driver.Click(Drawer.menuDrawerToggleButton);
        // Checked right after the click: the book starts up to 40 below its place and not yet
        // fully visible.
        Assert.InRange(book.Shift.Y, -40, -1);
        Assert.InRange(face.alpha, 0, 0.9f);
        _driver.Run(0.5f);
        Assert.Equal((0, 1), (book.Shift.Y, face.alpha));
        Drawer.SetMenuDrawerOpen(open: false, playSfx: false);
        Drawer.SetMenuDrawerOpen(open: true, playSfx: false);
        _driver.Step();
        Panel.Object.IsOn = false;
        // The panel is switched off one frame into the movement. No frame follows, so place and
        // alpha must jump to their final values at once.
        Assert.Equal((0, 1), (book.Shift.Y, face.alpha));
    }

    /// <summary>The key does nothing behind another screen, or while the panel is hidden.</summary>
    [Fact]
    public void E_opens_the_equipment_where_a_finger_could()
    {
        _camp.Show(4);
        _driver.Press(Key.E);
        _driver.Run(0.4f);
        EquipUI screen = Popups.Get<EquipUI>();
        Assert.True(screen.IsOpen);
        screen.Close();
        _driver.Run(0.4f);
        GiveUpPopup other = Popups.Get<GiveUpPopup>();
        other.Open(null, null);
        _driver.Run(0.4f);
        _driver.Press(Key.E);
        // The equipment was opened and closed before, so the key works at this stage; the other
        // popup alone keeps it shut.
        Assert.False(screen.IsOpen);
        other.Close();
        _driver.Run(0.4f);
        Panel.Object.IsOn = false;
        _driver.Press(Key.E);
        Assert.False(screen.IsOpen);
    }

    void Change(int what, string piece)
    {
        switch (what)
        {
            case 0:
                Drawer.menuDrawerToggleButton.Press();
                break;
            case 1:
                Save.MarkPendingCollectionInventoryPin();
                break;
            case 2:
                Save.ClearPendingCollectionInventoryPin();
                break;
            case 3:
                Save.MarkPendingEquipmentInventoryPins([piece]);
                // The caller passes the number of its turn, so each mark names a new piece.
                break;
            case 4:
                Save.ClearPendingEquipmentInventoryPin();
                break;
            case 5:
                Save.MarkPendingStoneInventoryPins([]);
                // The list is empty; whatever HasAny makes of that, the dot has to agree with it.
                break;
            case 6:
                Save.ClearPendingStoneInventoryPin();
                break;
            // The first lesson has begun, or is over.
            case 7:
                Save.Server.deathTutorialStarted = !Save.Server.deathTutorialStarted;
                Panel.RefreshCampPanelVisibility();
                break;
            default:
                // This is case 8. The mark is set while the panel is off and hears nothing, so it
                // has to catch up when it is switched on.
                Panel.Object.IsOn = false;
                Save.MarkPendingCollectionInventoryPin();
                Panel.Object.IsOn = true;
                break;
        }
    }

    /// <summary>
    /// An event declared without accessors keeps its listeners in a private field of its class,
    /// which is read here by reflection. An event without listeners is null and counts as 0.
    /// Listeners are counted by their target, so those outside the four types of the panel are left
    /// out, and so are static ones.
    /// </summary>
    static int Listeners(object service) =>
        service
            .GetType()
            .GetFields(BindingFlags.Instance | BindingFlags.NonPublic)
            .Sum(field =>
                field.GetValue(service) is Delegate told
                    ? told.GetInvocationList()
                        .Count(one => one.Target is CampDot or CampGuests or StarGemCount or SatietyCount)
                    : 0
            );

    /// <summary>
    /// A door that is null has no dot.
    /// </summary>
    static bool HasDot(FixedCanvasButtonBehaviour? door) => door is { IsPinVisible: true };

    /// <summary>
    /// The names are sorted, as in Seen, so the order of the table doesn't matter. With stage 2
    /// cleared, 13 doors are expected in the open drawer and 8 when it is closed, as the five named
    /// here are hidden then. A door with int.MaxValue isn't reached by any stage used here.
    /// </summary>
    static IEnumerable<string> Expected(int cleared, bool isOpen) =>
        _opensAfter
            .Where(door =>
                cleared >= door.Value
                && (
                    isOpen
                    || door.Key is not ("membershipBtn" or "passBtn" or "exchangeBtn" or "dictBtn" or "rankingBtn")
                )
            )
            .Select(door => door.Key)
            .Order(StringComparer.Ordinal);

    /// <summary>
    /// Looks up just the names in the table. A name that the panel lacks counts as unseen, and a
    /// door that the table lacks isn't noticed.
    /// </summary>
    IEnumerable<string> Seen() =>
        _opensAfter
            .Keys.Where(name => Panel.Object.FindBelow(name) is { IsActive: true })
            .Order(StringComparer.Ordinal);
}
