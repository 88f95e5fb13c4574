/*
 * Plays the interface with keys and controller buttons only, and checks where the KeyCursor puts
 * its frame and what the confirming key presses. The cursor has two answers: Offered is the button
 * it proposes by itself, and At is the element to which the player has led it. Some tests walk
 * through real popups, and two of them through the whole of EveryPopup; others build a list or a
 * few buttons on a canvas above the playground. ElementsInReach tells what can be touched and
 * which element comes next in a direction.
 */
using System.Numerics;
using Engine;
using OutGame.Ads;
using Xunit;

/// <summary>Without a pointer everything can be done all the same.</summary>
public sealed class KeyCursorTests
{
    /// <summary>
    /// Up, down, left and right, with y growing upwards as on the canvas.
    /// </summary>
    static readonly Vector2[] _ways = [new(0, 1), new(0, -1), new(-1, 0), new(1, 0)];

    [Theory]
    [InlineData(Key.D, Key.Enter, PlayerType.Mage)]
    [InlineData(Key.ControllerLeft, Key.ControllerSouth, PlayerType.Warrior)]
    public void The_first_hero_is_chosen(Key way, Key press, PlayerType chosen)
    {
        using var driver = GameDriver.Start("ground");
        NewPlayer.OpenChoice(driver, out Routine played);
        // Three confirmations lead to the choice, one key picks the hero, and the rest confirm.
        // The pauses around a press give the next screen time to accept it.
        foreach (Key key in (Key[])[press, press, press, way, press, press, press, press])
        {
            driver.Run(0.5f);
            driver.Press(key);
            driver.Run(0.5f);
        }
        Assert.Equal((true, chosen), (played.HasEnded, SaveLoadDataManager.Instance.GetSavedPlayerType()));
    }

    /// <summary>From the first moment in which a press counts, and not for somebody who uses no keys.</summary>
    [Fact]
    public void The_frame_shows_which_button_the_confirming_key_would_press()
    {
        using var driver = GameDriver.Start("ground");
        FirstCharacterSelectPopupController opening = NewPlayer.OpenChoice(driver, out _);
        KeyCursor cursor = KeyCursor.Instance;
        foreach (Key key in (Key[])[Key.Enter, Key.Enter, Key.Enter, Key.D, Key.Enter])
        {
            driver.Run(0.5f);
            // Asked before the key is pressed, so the frame must stay away through the whole
            // opening, up to the last Enter.
            Assert.Null(cursor.Offered);
            driver.Press(key);
            driver.Run(0.5f);
        }
        driver.Run(0.4f);
        // It comes 0.9 seconds after the last press, together with the question whether the hero
        // is the right one.
        Assert.Equal((opening.yesButton, true), (cursor.Offered, cursor.frame.Object.IsOn));
        driver.Run(0.5f);
        driver.Press(Key.A);
        // Now an arrow has led the frame, so the place is read from At and no longer from Offered.
        Assert.Equal(opening.noButton, cursor.At);
        driver.Press(Key.Enter);
        driver.Run(0.9f);
        // The first choice stands as it was left.
        Assert.Equal(opening.mageButton, cursor.At);
        driver.Press(Key.Enter);
        driver.Run(0.9f);
        driver.Press(Key.Escape);
        driver.Run(0.9f);
        // The same question is opened by the pointer this time. Its button is in reach, yet
        // nothing may be offered or framed.
        driver.Click(opening.mageButton);
        driver.Run(0.9f);
        Assert.Equal((true, null, false), (opening.yesButton.IsInReach, cursor.Offered, cursor.frame.Object.IsOn));
    }

    [Fact]
    public void The_frame_is_seen_where_no_main_button_is()
    {
        using var driver = GameDriver.Start("playground");
        // Any key will do: it tells the cursor that somebody plays with keys, and without it no
        // frame would be shown.
        driver.Press(Key.Down);
        SettingsPopupUI settings = driver.OpenPopup<SettingsPopupUI>();
        Assert.Equal((settings.closeButton, true), (KeyCursor.Instance.Offered, KeyCursor.Instance.frame.Object.IsOn));
        driver.Press(Key.Escape);
        driver.Run(0.5f);
        CollectionUI bag = driver.OpenPopup<CollectionUI>();
        // Here the first cell of the list is offered, and not a button of the popup.
        Assert.Equal(driver.RowOf<CollectionSlotUI>(bag.slotContainer, 0).cell.button, KeyCursor.Instance.Offered);
    }

    /// <summary>
    /// Two wait for a first key, since whoever still presses would lose something: a blessing, or what an advertisement
    /// pays.
    /// </summary>
    [Fact]
    public void Every_popup_shows_at_once_where_the_frame_lies()
    {
        using var driver = GameDriver.Start("playground");
        driver.SignIn("seven");
        SaveLoadDataManager.Instance.InitializeFromLocal();
        // Keys must be in use before the first popup opens, or the frame would be missing
        // everywhere.
        driver.Press(Key.ControllerDown);
        List<string> unseen = [];
        var reach = new ElementsInReach();
        foreach (PopupUI popup in EveryPopup.Get())
        {
            popup.Open();
            driver.Run(2);
            reach.Look();
            bool isAnyKey = driver.FindAll<MainButton>().Exists(static main => main.IsInReach && IsAnyKey(main));
            // A popup is only reported when something in it can be touched and it doesn't wait for
            // just any key.
            if (reach.All.Count > 0 && !isAnyKey && !KeyCursor.Instance.frame.Object.IsOn)
                unseen.Add(popup.GetType().Name);
            // Closed before the next one opens, so that its buttons don't count as being in reach
            // there.
            UIManager.Instance.ForceCloseAll();
            driver.Step();
        }
        // The order matters too: it is that in which EveryPopup gives them.
        Assert.Equal([nameof(BlessBingoPopup), nameof(AdCardPopup)], unseen);

        // A main button takes any key when it lets keys pass or when it fills the window.
        static bool IsAnyKey(MainButton main) =>
            main.Object.Need<Button>() is var button && (button.keysPass || ElementsInReach.FillsWindow(button));
    }

    /// <summary>The button behind it, which was offered before, is neither framed nor pressed.</summary>
    [Fact]
    public void Confirming_closes_what_lies_over_a_screen()
    {
        using var driver = GameDriver.Start("1.Game");
        driver.WaitForCamp();
        driver.Press(Key.ControllerRightShoulder);
        CharacterSelectUIController heroes = driver.OpenPopup<CharacterSelectPopupUI>().controller;
        AstraPopupController plant = Popups.Get<AstraPopupUI>().controller;
        TryWith(heroes.illustrationIconButton, heroes.characterIllustPopup.Object);
        TryWith(heroes.views.infoButton, heroes.views.about.Object);
        driver.Press(Key.ControllerEast);
        driver.OpenPopup<AstraPopupUI>();
        TryWith(plant.previewButton, plant.preview.Object);

        // Presses the same key twice: the first press opens the part, the second closes it.
        void TryWith(Button opens, SceneObject part)
        {
            driver.Run(1);
            // Puts the frame on the opening button, which then lies behind the opened part. If the
            // second press went there, the part would not close.
            KeyCursor.Instance.Offer(opens);
            foreach (bool isOpened in (bool[])[true, false])
            {
                driver.Press(Key.ControllerSouth);
                driver.Run(1);
                // After both presses the button that would be next has to be an active one; a
                // frame on something hidden gives false, and no frame gives null.
                Assert.Equal(
                    (isOpened, true),
                    (part.IsOn, (KeyCursor.Instance.At ?? KeyCursor.Instance.Offered)?.IsActive)
                );
            }
        }
    }

    /// <summary>
    /// One upright and two wide windows, since a popup may lay out its buttons differently in them,
    /// and the ways between them change with that.
    /// </summary>
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    public void Arrows_lead_to_every_button_of_every_popup_and_along_its_rows_first(int width, int height)
    {
        using var driver = GameDriver.Start("playground");
        driver.SignIn("seven");
        SaveLoadDataManager.Instance.InitializeFromLocal();
        driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        List<string> lost = [],
            strayed = [];
        int found = 0;
        foreach (PopupUI popup in EveryPopup.Get())
        {
            popup.Open();
            driver.Run(0.4f);
            var reach = new ElementsInReach();
            reach.Look();
            // A search in breadth from the first element in reach. What it finds is queued once,
            // and in the end everything in reach should have been seen.
            var ways = new Queue<Touchable>(reach.All.Take(1));
            HashSet<Touchable> seen = [.. ways];
            while (ways.TryDequeue(out Touchable? at))
                foreach (Vector2 way in _ways)
                {
                    // Nothing lies that way, which is allowed as long as another way leads there.
                    if (reach.Next(ElementsInReach.AreaOf(at), way, static _ => true) is not { } next)
                        continue;
                    if (seen.Add(next))
                        ways.Enqueue(next);
                    // An arrow may leave the row only if the row has nothing more on that side.
                    // The way back doesn't count as a part of the row.
                    bool goesOn = reach.All.Any(other => other != popup.WayBackForKeys && IsInRow(at, other, way));
                    if (goesOn && !IsInRow(at, next, way))
                        strayed.Add($"{popup.GetType().Name}: {way} from {at.Object} to {next.Object}");
                }
            found += seen.Count;
            // What can be touched but was not reached from the first element by any chain of
            // arrows.
            lost.AddRange(reach.All.Except(seen).Select(element => $"{popup.GetType().Name}: {element.Object}"));
            UIManager.Instance.ForceCloseAll();
            driver.Step();
        }
        Assert.Equal(("", ""), (string.Join("\n", lost), string.Join("\n", strayed)));
        // Empty lists of faults would prove nothing if the popups had shown no buttons.
        Assert.True(found > 300, $"Only {found} were seen.");

        // True when the middle of one lies beside the other, on that side.
        static bool IsInRow(Touchable from, Touchable to, Vector2 side)
        {
            Area one = ElementsInReach.AreaOf(from),
                other = ElementsInReach.AreaOf(to);
            Vector2 apart = other.Middle - one.Middle;
            // For up and down side.X is 0, so this is false and the rule holds only to the left
            // and right. With heights of 100 and 60, the middles may differ by up to 50 in height
            // and must be at least 20 apart sideways.
            return apart.X * side.X >= 20 && MathF.Abs(apart.Y) <= MathF.Max(one.Size.Y, other.Size.Y) / 2;
        }
    }

    [Fact]
    public void A_message_needs_no_frame_to_be_pressed_away()
    {
        using var driver = GameDriver.Start("playground");
        SystemMessageUI toast = PopupCanvasManager.Instance.systemMessageUI;
        toast.ShowMessage("x", waitForClick: true);
        driver.Run(0.5f);
        driver.Press(Key.Up);
        driver.Run(0.1f);
        // The arrow finds nothing to frame and doesn't close the message either; only the
        // confirming key does.
        Assert.Equal((null, true), (KeyCursor.Instance.At, toast.IsShowing));
        driver.Press(Key.Enter);
        driver.Run(0.5f);
        Assert.False(toast.IsShowing);
    }

    /// <summary>He holds the key, thinks better of it and looks at another window.</summary>
    [Fact]
    public void A_confirming_key_that_is_lost_presses_nothing()
    {
        using var driver = GameDriver.Start("playground");
        SettingsPopupUI settings = driver.OpenPopup<SettingsPopupUI>();
        // Down and not just Up, so that the frame certainly rests on a button before the key is
        // held.
        driver.Press(Key.Up);
        driver.Press(Key.Down);
        var led = (Button)KeyCursor.Instance.At!; // The arrows have just led the frame there.
        int clicks = 0;
        led.Clicked += () => clicks++;
        driver.KeyDown(Key.Enter);
        driver.Run(0.1f);
        // The key is taken away without being released in the usual way, as when the window loses
        // the focus.
        driver.LiftAll();
        driver.Run(0.1f);
        Assert.Equal((0, true), (clicks, settings.IsOpen));
        // A whole press still counts, once. So the zero before was no matter of a dead button or a
        // missing handler.
        driver.Press(Key.Enter);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void Arrows_scroll_a_list_to_its_end_and_back()
    {
        using var driver = GameDriver.Start("playground");
        Rows goods = ShowList(driver);
        // First to the last record, then back to the first from there.
        foreach ((Key key, int record) in ((Key, int)[])[(Key.Down, goods.Count - 1), (Key.Up, 0)])
        {
            // The bound ends the loop when the frame is stuck; the check below then shows where it
            // stopped.
            for (int presses = 0; presses <= goods.Count && Seen() != record; presses++)
            {
                driver.Press(key);
                driver.Run(0.1f);
            }
            Assert.Equal(record, Seen());
        }
        // A hand on the mouse wants it back.
        driver.MoveFinger(InputEvent.Mouse, new(500, 500));
        driver.Run(0.1f);
        Assert.Null(KeyCursor.Instance.At);

        // Null when no element is framed or the framed one isn't in a list, so a frame that left
        // the rows never passes for a record.
        int? Seen() =>
            KeyCursor.Instance.At is { } at && ElementsInReach.PlaceOn(at) is not null
                ? goods.RecordOf(at.Object)
                : null;
    }

    /// <summary>A bag has more room than things. The frame stays with them, and leaps to no button above it.</summary>
    [Fact]
    public void Arrows_stay_at_the_last_thing_before_the_empty_end_of_a_list()
    {
        const int Things = 12;
        using var driver = GameDriver.Start("playground");
        Rows goods = ShowList(driver, Things);
        SceneObject above = new("above", goods.Object.Parent);
        // The list is 500 high and ends 250 above the middle. This button begins at 350, so it is
        // what a frame leaving the list upwards would find.
        above.Add(new Box { size = new(100), Shift = new(0, 400) });
        above.Add(new Image());
        above.Add(new Button());
        // Twice as many presses as there are things, so about half of them come when the frame can
        // go no further.
        for (int presses = 0; presses < 2 * Things; presses++)
        {
            driver.Press(Key.Down);
            driver.Run(0.2f);
        }
        AssertSeen(Things - 1);
        // Also when he presses so quickly that the list is still on its way.
        for (int presses = 0; presses < 8; presses++)
        {
            // A press every 0.05 seconds, faster than the 0.2 above.
            driver.Press(Key.Down, 0.02f);
            driver.Run(0.03f);
        }
        driver.Run(0.3f);
        AssertSeen(Things - 1);

        void AssertSeen(int record)
        {
            Touchable? at = KeyCursor.Instance.At;
            // The place is checked as well as the record, so a leap to the button above the list
            // fails.
            Assert.Equal((true, record), (ElementsInReach.PlaceOn(at) is not null, goods.RecordOf(at.Object)));
        }
    }

    /// <summary>The lower half of the last row is hidden, and would lie over the buttons below the list.</summary>
    [Fact]
    public void Arrows_lead_along_a_row_of_buttons_below_a_list()
    {
        using var driver = GameDriver.Start("playground");
        Rows goods = ShowList(driver);
        ScrollView list = goods.Object.Need<ScrollView>();
        Area view = goods.Object.Need<Box>().AreaOnCanvas;
        // Scrolls so that the view ends in the middle of a row. With rows of 120 in a view of 500,
        // 500 % 120 is 20 and the list moves by 180 - 20 = 160; its lower end is then at 660,
        // which is 5.5 rows.
        list.MoveTo(new(0, goods.RowSize.Y * 1.5f - view.Size.Y % goods.RowSize.Y));
        Button left = Add(-200),
            right = Add(400);
        driver.Press(Key.Tab);
        // Starts the frame on the left button directly, as only the step to the right is tested.
        KeyCursor.Instance.Offer(left);
        driver.Press(Key.Right);
        Assert.Same(right, KeyCursor.Instance.At);

        Button Add(float x)
        {
            SceneObject thing = new("button", goods.Object.Parent);
            // Its middle is 40 below the lower end of the list, where the hidden half of the last
            // row would lie if it weren't cut off.
            thing.Add(new Box { size = new(100), Shift = new(x, -view.Size.Y / 2 - 40) });
            thing.Add(new Image());
            return thing.Add(new Button());
        }
    }

    [Fact]
    public void Arrows_also_scroll_what_is_only_read()
    {
        using var driver = GameDriver.Start("playground");
        SlotEnforceUI slots = driver.OpenPopup<SlotEnforceUI>();
        var lists = new List<ScrollView>();
        slots.Object.GetAllInChildren(lists);
        // Exactly one list is expected, and a second one would make it unclear which of them the
        // arrows scroll.
        ScrollView bonuses = Assert.Single(lists);
        foreach ((Key key, float end) in ((Key, float)[])[(Key.ControllerDown, 1), (Key.ControllerUp, 0)])
        {
            // More presses than needed do no harm, since the list stops at its ends: Part is 1 at
            // the lower and 0 at the upper one.
            for (int presses = 0; presses < 6; presses++)
            {
                driver.Press(key);
                driver.Run(0.1f);
            }
            Assert.Equal(end, bonuses.Part, 0.01f);
        }
    }

    /// <summary>A player who still walks when such a button comes must not press it.</summary>
    [Fact]
    public void Only_Tab_leads_to_a_button_that_says_so()
    {
        using var driver = GameDriver.Start("playground");
        // The order of 100 lifts this canvas over the playground.
        SceneObject screen = driver
            .Make(new Box { fill = new(0, 0, 0, 0) }, new Canvas { order = 100 }, new Image())
            .Object;
        Button near = Add(0),
            guarded = Add(200);
        guarded.Object.Add(new KeyRoute { onlyByTab = true });
        driver.Run(0.1f);
        // The second Right finds only the guarded button on that side and must stay where it is.
        // Tab then goes there.
        foreach ((Key key, Button at) in ((Key, Button)[])[(Key.Right, near), (Key.Right, near), (Key.Tab, guarded)])
        {
            driver.Press(key);
            driver.Run(0.1f);
            Assert.Same(at, KeyCursor.Instance.At);
        }

        Button Add(float x)
        {
            SceneObject thing = new("button", screen);
            thing.Add(new Box { size = new(100), Shift = new(x, 0) });
            thing.Add(new Image());
            return thing.Add(new Button());
        }
    }

    [Fact]
    public void Tab_leads_on_by_one_element_while_an_arrow_scrolls()
    {
        using var driver = GameDriver.Start("playground");
        Rows goods = ShowList(driver);
        KeyCursor cursor = KeyCursor.Instance;
        // An arrow that doesn't lead the frame on at once scrolls the list.
        Touchable before;
        // Presses Down anew until one step leaves the frame where it was, which means that this
        // press scrolls. The first rounds may only bring the frame into the list, which is why a
        // null is tried again.
        do
        {
            driver.KeyUp(Key.Down);
            driver.Run(0.1f);
            before = cursor.At;
            driver.KeyDown(Key.Down);
            driver.Step();
        } while (before is null || cursor.At != before);
        driver.KeyUp(Key.Down);
        driver.Press(Key.Tab);
        // Counted from the element framed before the scrolling: Tab must neither skip a record nor
        // stay.
        Assert.Equal(goods.RecordOf(before.Object) + 1, goods.RecordOf(cursor.At.Object));
    }

    /// <param name="things">After so many, the rows are empty.</param>
    static Rows ShowList(GameDriver driver, int things = int.MaxValue)
    {
        // A list of 600 by 500 on a canvas of its own above the playground, so that the arrows
        // meet only what the test puts there.
        Box screen = driver.Make(new Box { fill = new(0, 0, 0, 0) }, new Canvas { order = 100 }, new Image()),
            place = new SceneObject("list", screen.Object).Add(new Box { size = new(600, 500) });
        Rows goods = place.Object.Add(new Rows { row = driver.Content.Get<Template>("violet-button") });
        // There are always 30 records. With 12 things, records 0 to 11 can be pressed and 12 to 29
        // are the empty rest.
        goods.Show([.. Enumerable.Range(0, 30)], (Button button, int record) => button.isPressable = record < things);
        driver.Run(0.1f);
        return goods;
    }
}
