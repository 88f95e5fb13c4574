/*
 * Exercises the battle panel in a running game: the fading of its sections, the names of its
 * numbers, the gauge a hero brings, and whether a click is meant for the panel or for the floor
 * below. The constructor opens the canvas and keeps its panel; tests then add heroes, foes, rooms
 * and altars. Fades, labels and covered areas follow as time passes, so most checks come after a
 * Run. Tests about what lies under the panel stop the camera from following, then shift it until a
 * chosen place is there. Point and NamesOfNextRoom carry the tests about names.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class BattlePanelTests : IDisposable
{
    /// <summary>
    /// Compared as a whole with Seen, so the names must stand in the order in which Seen lists
    /// them.
    /// </summary>
    const string AllSections = "status currency karma life blessings misc menu";

    readonly GameDriver _driver = GameDriver.Start("ground");
    readonly BattlePanelController _panel;

    public BattlePanelTests() => _panel = _driver.Open<FixedCanvasManager>().panels.battlePanelRoot;

    /// <summary>The sections that are seen; one that is half faded tells how much.</summary>
    string Seen =>
        string.Join(
            ' ',
            new (string Name, Group Section)[]
            {
                ("status", _panel.statusGroup),
                ("currency", _panel.currencyGroup),
                ("karma", _panel.karmaGroup),
                ("life", _panel.hpGroup),
                ("blessings", _panel.blessInventoryGroup),
                ("misc", _panel.miscGroup),
                ("menu", _panel.menuGroup),
            }
                .Where(static one => one.Section.alpha != 0)
                .Select(static one => one.Section.alpha == 1 ? one.Name : $"{one.Name}:{one.Section.alpha}")
        );

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Five_sections_fade_together_and_all_seven_are_set_together()
    {
        _panel.FadeAllSectionsTo(0, 0.3f);
        // Half of the 0.3 s has passed, so alpha should be near 0.5; the next 0.2 s carry the fade
        // past its end.
        _driver.Run(0.15f);
        Assert.Equal(0.5f, _panel.hpGroup.alpha, 0.05f);
        _driver.Run(0.2f);
        Assert.Equal("blessings menu", Seen);
        // No time passes before the check, so the misc section has to stand at 1 at once.
        _panel.FadeRightGroupTo(0, 1);
        Assert.Equal("blessings misc menu", Seen);
        // Unlike the fade above, this reaches the blessings and the menu too.
        _panel.SetAllSectionsAlpha(0);
        Assert.Equal("", Seen);
        // A menu at alpha 0 must also be locked and let clicks through, or unseen buttons would
        // still take them. Restoring has to undo both.
        Assert.True(_panel.menuGroup is { isLocked: true, letsThrough: true });
        _panel.RestoreAllAlpha();
        _driver.Run(0.1f);
        Assert.Equal(AllSections, Seen);
        Assert.False(_panel.menuGroup.isLocked || _panel.menuGroup.letsThrough);
    }

    /// <summary>Players once didn't know what these numbers were.</summary>
    [Fact]
    public void Numbers_are_named_once_in_the_first_run()
    {
        Assert.Equal(
            ["가득 찰 때마다 카드 한 장!", "공격력", "방어율", "치명타 확률", "치명타 피해", "이동 속도"],
            NamesOfNextRoom()
        );
        // The first room used up the names, so a second one tells none.
        Assert.Empty(NamesOfNextRoom());
    }

    /// <summary>A first card may come while the numbers are named.</summary>
    [Fact]
    public void No_number_is_named_behind_a_screen()
    {
        _driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        _driver.Find<EventManager>().OnRoomStart?.Invoke(new(default, RoomType.Combat, 0, 0, 1));
        // The round of names has been running for 3 s when the screen opens. All six are still
        // expected in the next room, so an interrupted round doesn't count as told, not even in
        // part.
        _driver.Run(3);
        SettingsPopupUI screen = Popups.Open<SettingsPopupUI>();
        _driver.Run(20);
        screen.Close();
        _driver.Run(0.5f);
        Assert.Equal(6, NamesOfNextRoom().Count);
    }

    [Fact]
    public void Whoever_points_at_a_number_reads_its_name()
    {
        NumberNames names = _driver.Find<NumberNames>();
        _driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        var numbers = new List<NumberName>();
        names.Object.GetAllInChildren(numbers);
        // Index 2 is the third number in the order of the tree. Moving the numbers about in the
        // panel changes which name is expected here.
        Point(numbers[2].Area.Middle);
        Assert.Equal((true, "치명타 확률"), (names.label.IsActive, names.words.Value));
        Point(new(540, 1200));
        Assert.False(names.label.IsActive);

        NumberName gold = _panel.Object.FindBelow("gold", alsoInactive: true).Get<NumberName>();
        Point(gold.Area.Middle);
        Assert.Equal(
            ("골드", true),
            (names.words.Value, names.about.Value.Contains("제리즈", StringComparison.Ordinal))
        );
        // The lower left corner of the label must lie in the window, so a number near the edge
        // can't push its name out of view.
        Assert.True(_driver.Game.Screens.Window.Contains(names.label.AreaOnCanvas.Least));
    }

    /// <summary>With gear that makes all damage larger, every hit was above the attack that is shown.</summary>
    [Fact]
    public void The_attack_says_what_a_hit_deals_where_that_is_another_number()
    {
        Player hero = _driver.PutHero<Player>("warrior");
        // Without criticals a hit has one fixed value that can be compared exactly.
        hero.StrikeWithoutCriticals();
        NumberName attack = _panel.statusGroup.Object.FindBelow("attack", alsoInactive: true).Get<NumberName>();
        Assert.Equal("공격력", attack.ShownName);
        // Half as much again turns a hit of 20 into 30. The attack that is shown doesn't include
        // this modifier, so the name adds what a hit deals; before, both were equal and the name
        // stood alone.
        hero.AttributeSystem.AddModifier(
            StatType.AllDamage,
            new(0.5f, ModifierType.Percent, this, StatModifierLayer.Run)
        );
        AttackInstance blow = hero.AttackSystem.GetAttackInstance(hero.normalAttack);
        Assert.Equal(30, hero.AttackSystem.CreateDamageInfo(null, blow).DamageAmount);
        Assert.Equal("공격력 · 한 대에 30", attack.ShownName);
    }

    /// <summary>Below the life it would be taken for a spare life.</summary>
    [Fact]
    public void Whoever_points_at_life_that_was_bought_reads_whose_it_is()
    {
        const string Name = "최대 체력 · 헤이즐에게 산 것, 이번 모험 동안";
        // Uses up the names that come by themselves. The empty list below then shows that bought
        // life, once switched on, doesn't start another round and is named only when pointed at.
        NamesOfNextRoom();
        NumberName bought = _panel.hpGroup.Object.FindBelow("HP", alsoInactive: true).Get<NumberName>();
        bought.Object.IsOn = true;
        Assert.Empty(NamesOfNextRoom());
        Point(bought.Area.Middle);
        NumberNames names = _driver.Find<NumberNames>();
        Assert.Equal((true, Name), (names.label.IsActive, names.words.Value));
        Assert.True(_driver.Game.Screens.Window.Contains(names.label.AreaOnCanvas.Least));
    }

    /// <summary>
    /// A bare level was taken for a number of lives, and "+20%" for something else than the points that Hazel names.
    /// </summary>
    [Fact]
    public void What_was_bought_says_how_much_it_gives()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        // Taken before anything is bought, as the measure for the life slot: one level gives a
        // fifth of it.
        float born = hero.MaxHp;
        RunInventory bought = _driver.Find<SaveLoadDataManager>().ActiveRun.inventory;
        (bought.karmaShopPermHp, bought.karmaShopPermCritRate, bought.karmaShopPermChargeTime) = (1, 2, 1);
        // The levels were written straight into the save, so the slots learn of them only through
        // this call.
        _driver.Find<KarmaManager>().NotifyShopStateChanged();
        var seen = new List<KarmaShopBuffLayoutHud.LevelSlot>();
        _panel.hpGroup.Object.GetAllInChildren(seen);
        Assert.Equal(
            [$"1 +{born * 0.2f}", "2 +14%", "1 -6%"],
            seen.Select(static slot => $"{slot.valueText.Value} {slot.effectText.Value}")
        );
        Game.Of<Texts>().Language = "fr-FR";
        Assert.Equal($"+14{Texts.Percent}", seen[1].effectText.Value);
        // What the run itself gives or takes is not hers.
        hero.AttributeSystem.AddModifier(StatType.Hp, new(1, ModifierType.Percent, this, StatModifierLayer.Run));
        // The run's own modifier doubles the life. A slot that measured its share by the present
        // maximum would now show twice as much.
        hero.AttributeSystem.ForceRecalculate();
        Assert.Equal($"+{born * 0.2f}", seen[0].effectText.Value);
        // The other extreme: with the maximum held at 1, the slot must still tell a fifth of the
        // life the hero was born with.
        hero.AttributeSystem.Tuning.FixedMaxHpValue = 1;
        hero.AttributeSystem.ForceRecalculate();
        Assert.Equal($"+{born * 0.2f}", seen[0].effectText.Value);
    }

    [Fact]
    public void In_the_hidden_mine_five_sections_stay_away_whatever_is_asked()
    {
        // Starts a long fade that is still under way when the sections are hidden. It must neither
        // bring karma back during the mine nor leave it at half afterwards.
        _panel.FadeKarmaTo(0.5f, 1);
        _panel.SetHiddenMineSectionsHidden(true);
        _panel.RestoreAllAlpha();
        _panel.FadeStatusAndHpTo(1, 0.2f);
        _driver.Run(0.3f);
        Assert.Equal("misc menu", Seen);
        // What was asked meanwhile is kept and takes effect here: all sections stand at 1 without
        // any time passing.
        _panel.SetHiddenMineSectionsHidden(false);
        Assert.Equal(AllSections, Seen);
    }

    [Fact]
    public void A_hero_brings_its_own_gauge_and_takes_it_along()
    {
        Conductor hero = _driver.Make(new Conductor { data = new() });
        EventManager events = _driver.Find<EventManager>();
        events.OnPlayerSpawned?.Invoke(hero);
        // The same hero is announced twice on purpose. The panel must not subscribe its gauge a
        // second time, which is why one entry in the invocation list is expected.
        events.OnPlayerSpawned?.Invoke(hero);
        // 2.99 lights two pieces: a piece counts when it is full, and the value is not rounded up.
        hero.Current?.Invoke(2.99f);
        Assert.Equal(
            (true, 2, 1),
            (
                _panel.e100GaugeUI.Object.IsOn,
                _panel.e100GaugeUI.pieces.Count(piece => piece.IsOn),
                hero.Current?.GetInvocationList().Length
            )
        );
        events.OnPlayerDespawned?.Invoke(hero);
        // Current is null again when its last handler has been removed, so nothing of the hero
        // holds on to the gauge.
        Assert.Equal((false, null), (_panel.e100GaugeUI.Object.IsOn, hero.Current));
    }

    [Theory]
    [InlineData("https://players.example/camp", true)]
    [InlineData("http://players.example/camp", false)]
    [InlineData("/usr/bin/calculator", false)]
    [InlineData("file:///usr/bin/calculator", false)]
    [InlineData("", false)]
    public void Players_meet_only_on_a_page_of_the_web(string address, bool isOffered)
    {
        // The panel that is already open goes first, so that a new one can get its address before
        // it starts.
        _panel.Object.Destroy();
        BattlePanelController panel = _driver
            .Content.Get<Template>("battle-panel")
            .Make()
            .Object.Get<BattlePanelController>();
        panel.discordCommunityUrl = address;
        // The address must be set before this line: the button is checked right after the panel
        // joins the canvas, with no step in between.
        panel.Object.SetParent(_driver.Find<HudPanels>().Object);
        Assert.Equal(isOffered, panel.discordButton.Object.IsOn);
    }

    [Fact]
    public void A_wide_window_gives_all_corners_more_room()
    {
        // The window goes from its first shape to a square, a wide and a tall one in the same
        // game, so the corners must also find their way back. Only the wide one enlarges them to
        // 1.55 and opens the extra numbers.
        _driver.Run(0.1f);
        Box life = _panel.hpGroup.Object.Get<Box>(),
            numbers = _panel.mobileStatusInfoPopupP1.Object.Get<Box>();
        Assert.Equal((1, false), (life.Object.LocalScale.X, numbers.Object.IsActive));
        // Beside the canvas of a square one, they would lie over the room.
        _driver.Game.Screens.Window = new CanvasFit(960, 960).Window;
        _driver.Run(0.1f);
        Assert.Equal((1, false), (life.Object.LocalScale.X, numbers.Object.IsActive));
        // The left edge is read from the window and not from the canvas, because in a wide window
        // the corner moves out to the window's side.
        float left = (_driver.Game.Screens.Window = new CanvasFit(1280, 720).Window).Least.X;
        _driver.Run(0.1f);
        Assert.Equal((1.55f, true), (life.Object.LocalScale.X, numbers.Object.IsActive));
        Assert.InRange(life.AreaOnCanvas.Least.X, left, left + 66);
        _driver.Game.Screens.Window = new CanvasFit(1080, 1920).Window;
        _driver.Run(0.1f);
        Assert.Equal((20, 1), (life.AreaOnCanvas.Least.X, life.Object.LocalScale.X));
    }

    [Fact]
    public void An_altar_that_waits_below_the_board_shines_through()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        _driver.Run(1);
        // The altar is put at the place in the world that lies under the middle of the board.
        SceneObject altar = new("Altar")
        {
            Position = _driver.Find<Camera>().ToWorld(_panel.blessInventoryGroup.Object.Get<Box>().AreaOnCanvas.Middle),
        };
        CornerOverRoom corner = _driver.Find<CornerOverRoom>();
        hero.exitDirectionGuide.ShowBlessing(altar);
        _driver.Run(0.5f);
        Assert.Equal(corner.least, corner.group.alpha);
        Vector2 there = _driver.Find<Camera>().ToCanvas(altar.Position);
        // A faded board must not take clicks either, or the hero couldn't be sent to the altar
        // below it. When the hint is gone, the board is solid and covers that place again.
        Assert.False(_driver.Game.Screens.Covers(there));
        hero.exitDirectionGuide.HideBlessing();
        _driver.Run(0.5f);
        Assert.Equal(1, corner.group.alpha);
        Assert.True(_driver.Game.Screens.Covers(there));
    }

    /// <summary>Also those far from the hero, and for whoever plays by touch.</summary>
    [Fact]
    public void A_foe_under_the_board_shines_through()
    {
        _driver.Put<Player>("warrior", 4, 4);
        RoomController room = _driver.MakeRoom(RoomType.Combat);
        Enemy foe = _driver.Put<Enemy>("sparring-foe", 8, 8);
        // The foe counts as part of the fight through its room, so it is registered there and the
        // room is made current.
        room.RegisterSpawnedEnemy(foe, countTowardsClear: true);
        _driver.Find<GameManager>().CurrentRoom = room;
        _driver.Run(1);
        CornerOverRoom corner = _driver.Find<CornerOverRoom>();
        // The foe isn't under the board yet. This shows that the later fade comes from the shifted
        // camera and not from the fight alone.
        Assert.Equal(1, corner.group.alpha);
        // Otherwise the camera would return to the hero and undo the shift below.
        _driver.Find<CameraController>().isFollowing = false;
        Camera camera = _driver.Find<Camera>();
        // Adding the way from the point under the board to the foe moves the camera by just as
        // much as brings the foe there.
        camera.Object.Position +=
            foe.Object.Position - camera.ToWorld(_panel.blessInventoryGroup.Object.Get<Box>().AreaOnCanvas.Middle);
        _driver.Run(0.5f);
        Assert.Equal(corner.least, corner.group.alpha);
    }

    /// <summary>Without a fight a click there is meant for the board, even if the hero stands below it.</summary>
    [Theory]
    [InlineData(4, 0.3f)]
    [InlineData(8, 0.5f)]
    public void In_peace_the_hero_and_doors_shine_through_a_board_that_can_be_pressed(int column, float alpha)
    {
        _driver.Put<Player>("warrior", 4, 4);
        _driver.Put<Portal>("golden-elevator", 8, 4);
        _driver.Find<GameManager>().CurrentRoom = _driver.MakeRoom(RoomType.Combat);
        _driver.Run(1);
        Vector2 board = _panel.blessInventoryGroup.Object.Get<Box>().AreaOnCanvas.Middle;
        _driver.Find<CameraController>().isFollowing = false;
        Camera camera = _driver.Find<Camera>();
        // Column 4 brings the hero under the board, column 8 the elevator. The hero makes it
        // fainter, 0.3 against 0.5.
        camera.Object.Position += new Vector2(column, 4) - camera.ToWorld(board);
        _driver.Run(0.5f);
        Assert.Equal(alpha, _driver.Find<CornerOverRoom>().group.alpha, 0.01f);
        // Here the board fades but still takes clicks, other than with a waiting altar.
        Assert.True(_driver.Game.Screens.Covers(board));
    }

    [Fact]
    public void A_click_beside_the_board_is_meant_for_the_floor_until_a_card_costs_something()
    {
        _driver.Run(0.1f);
        // The box has its place even while it is empty, so its area alone must not count as
        // covered.
        Vector2 beside = _driver.Find<LastingPrices>().Object.Get<Box>().AreaOnCanvas.Middle;
        Assert.False(_driver.Game.Screens.Covers(beside));
        // A card whose drawback lasts three floors gives the box something to show, and from then
        // on clicks there belong to it.
        SaveLoadDataManager.Instance.Runtime.acquiredKarmaCards.Add(
            new() { negativeId = "KarmaNegativeAttackSpeedReductionEffect_G1", negativeDurationFloors = 3 }
        );
        _driver.Run(0.1f);
        Assert.True(_driver.Game.Screens.Covers(beside));
    }

    /// <summary>A level with a long name pushes them there.</summary>
    [Fact]
    public void The_coins_of_events_give_way_to_the_gauge_of_the_hero()
    {
        GivesWay coins = _driver.Find<GivesWay>();
        Text floor = _panel.miscGroup.Object.FindBelow("floorText", alsoInactive: true).Get<Text>();
        // The gauge stays on for both checks, so the length of the floor text alone decides
        // whether the coins keep their place.
        _panel.e100GaugeUI.Object.IsOn = true;
        floor.Value = "1 / 10";
        _driver.Run(0.1f);
        Assert.Equal(1, coins.group.alpha);
        floor.Value = "Challenge level: 1";
        _driver.Run(0.1f);
        Assert.Equal(0, coins.group.alpha);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void In_a_fight_a_click_through_the_karma_bar_is_a_step(bool isFight)
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        RoomController room = _driver.MakeRoom(RoomType.Combat);
        if (isFight)
            room.RegisterSpawnedEnemy(_driver.Put<Enemy>("sparring-foe", 8, 8), countTowardsClear: true);
        _driver.Find<GameManager>().CurrentRoom = room;
        _driver.Run(1);
        // As in the high room of a boss, the floor lies under the bar.
        Vector2 bar = _panel.karmaGroup.Object.Get<Box>().AreaOnCanvas.Middle;
        Camera camera = _driver.Find<Camera>();
        _driver.Find<CameraController>().isFollowing = false;
        // Puts the tile (4, 3), one step from the hero at (4, 4), under the middle of the bar.
        camera.Object.Position += new Vector2(4, 3) - camera.ToWorld(bar);
        _driver.Run(0.5f);
        Point(bar);
        // In a fight the bar gives up both pointing and clicking: no name appears and the tap
        // sends the hero to row 3. In peace the name is shown and he stays in row 4.
        Assert.Equal(!isFight, _driver.Find<NumberNames>().label.IsActive);
        _driver.Tap(bar, finger: InputEvent.Mouse);
        _driver.Run(0.1f);
        Assert.Equal(isFight ? 3 : 4, hero.ThisGrid.y);
    }

    /// <summary>He points at it to read its name, and maybe still holds the button.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_click_that_begins_or_ends_on_a_number_leads_nowhere(bool endsThere)
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        _driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        _driver.Find<GameManager>().CurrentRoom = _driver.MakeRoom(RoomType.Combat);
        _driver.Run(1);
        var numbers = new List<NumberName>();
        _driver.Find<NumberNames>().Object.GetAllInChildren(numbers);
        Vector2 number = numbers[2].Area.Middle;
        Camera camera = _driver.Find<Camera>();
        _driver.Find<CameraController>().isFollowing = false;
        // A free tile next to the hero lies under the number, so a click that got through would
        // move him and be noticed.
        camera.Object.Position += new Vector2(4, 3) - camera.ToWorld(number);
        _driver.Run(0.5f);
        // The press begins either on open floor at (6, 4) or on the number itself. In both cases
        // it is lifted on the number, and the hero must stay where he is.
        _driver.Touch(InputEvent.Mouse, endsThere ? camera.ToCanvas(new(6, 4)) : number);
        _driver.Run(0.3f);
        _driver.Lift(InputEvent.Mouse, number);
        _driver.Run(0.5f);
        Assert.Equal(new Vector2Int(4, 4), hero.ThisGrid.pos);
    }

    void Point(Vector2 place)
    {
        _driver.MoveFinger(InputEvent.Mouse, place);
        // The label follows the pointer in a later frame, so a check without this wait would see
        // the old state.
        _driver.Run(0.1f);
    }

    /// <summary>Enters a room, and reads the names that are shown there by themselves.</summary>
    List<string> NamesOfNextRoom()
    {
        NumberNames names = _driver.Find<NumberNames>();
        _driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        // Raising the event is enough to start the names; no room has to be built.
        _driver.Find<EventManager>().OnRoomStart?.Invoke(new(default, RoomType.Combat, 0, 0, 1));
        var told = new List<string>();
        // Watches for 15 s and looks twice a second. A name that is shown for less than half a
        // second could be missed, and the list keeps the order of first appearance.
        for (int i = 0; i < 30; i++)
        {
            _driver.Run(0.5f);
            if (names.label.IsActive && !told.Contains(names.words.Value))
                told.Add(names.words.Value);
        }
        return told;
    }

    /// <summary>
    /// A hero with a gauge, reduced to its subscription: tests feed values through Current and
    /// count its handlers.
    /// </summary>
    sealed class Conductor : Player, IGaugedHero
    {
        public Action<float>? Current;

        public void ShowGauge(BattlePanelController panel)
        {
            panel.e100GaugeUI.Object.IsOn = true;
            Current += panel.e100GaugeUI.SetGauge;
        }

        /// <summary>
        /// Removes the handler and leaves the gauge object on; switching that off is up to the
        /// panel, as the test expects after a despawn.
        /// </summary>
        public void LeaveGauge(BattlePanelController panel) => Current -= panel.e100GaugeUI.SetGauge;
    }
}
