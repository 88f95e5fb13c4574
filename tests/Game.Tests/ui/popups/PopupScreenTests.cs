/*
 * Plays real popups in a running game and checks what a player gets from clicks, keys, taps and
 * drags. Most tests open a popup, let some time run, press something and compare the text or
 * number that the callbacks have left behind. The seconds between these steps matter, because a
 * popup refuses presses that come too early and needs time to go away. Other tests look at the
 * whole set of popups, for objects and listeners left behind, errors in the log and texts too
 * large for their boxes.
 */
using System.Collections;
using System.Numerics;
using Engine;
using Xunit;

public sealed class PopupScreenTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    /// <summary>
    /// Looked up at each use and not kept, because loading a scene replaces it.
    /// </summary>
    PopupCanvasManager Hub => _driver.Find<PopupCanvasManager>();
    UIManager Stack => _driver.Find<UIManager>();
    bool PlayWaits => _driver.Find<GameManager>().InGamePlayPauseCheck();

    public void Dispose() => _driver.Dispose();

    [Theory]
    [InlineData("confirm", "yes")]
    [InlineData("enter", "yes")]
    [InlineData("pad", "yes")]
    [InlineData("cancel", "no")]
    [InlineData("escape", "no")]
    [InlineData("beside", "no")]
    public void A_question_gets_one_answer(string press, string answer)
    {
        // Answers are appended and not set, so one that is given twice shows as "yesyes".
        string told = "";
        ConfirmPopupUI popup = Popups.Get<AllClearPopup>();
        popup.Open("", "popup.offline", "", "popup.no_answer", () => told += "yes", () => told += "no");
        _driver.Run(0.5f);
        switch (press)
        {
            case "confirm":
                _driver.Click(popup.confirmButton);
                // A second press right after the click must not answer again.
                popup.confirmButton.Press();
                break;
            case "cancel":
                _driver.Click(popup.cancelButton);
                break;
            case "enter":
                _driver.Press(Key.Enter);
                break;
            case "pad":
                _driver.Press(Key.ControllerSouth);
                break;
            case "escape":
                _driver.Press(Key.Escape);
                break;
            default:
                _driver.Tap(new(60, 60));
                break;
        }
        // This comes before the time in which the popup goes, so the answer may not wait until it
        // has gone.
        Assert.Equal(answer, told);
        _driver.Run(0.3f);
        Assert.False(popup.Object.IsActive || PlayWaits);
    }

    /// <summary>The popup is still growing, and then it has only just come.</summary>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(0.3f)]
    public void An_answer_that_comes_too_early_is_seen_to_be_refused(float afterSeconds)
    {
        string told = "";
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        popup.Open(() => told += "yes", null);
        _driver.Run(afterSeconds);
        // After 0.1 s or 0.3 s the tap reaches the button but must not be taken as an answer.
        _driver.Tap(popup.confirmButton.Object.Get<Box>().AreaOnCanvas.Middle);
        _driver.Run(0.05f);
        Assert.Equal("", told);
        // The button trembles to show the refusal, which turns it away from its angle of zero. A
        // second later it has to be straight again.
        Assert.NotEqual(0, popup.confirmButton.Object.LocalAngle);
        _driver.Run(1);
        Assert.Equal(0, popup.confirmButton.Object.LocalAngle);
        _driver.Click(popup.confirmButton);
        Assert.Equal("yes", told);
    }

    [Fact]
    public void A_question_that_is_asked_again_while_it_closes_still_knows_whom_to_answer()
    {
        string told = "";
        var leave = Popups.Get<RaidLeavePopup>();
        var merge = Popups.Get<MergeQuestion>();
        var give = Popups.Get<GiveUpPopup>();
        AskTwice(leave, leave.giveUpButton, () => leave.Ask(hasPaid: true, () => { }, () => told += "leave "));
        AskTwice(merge, merge.confirmButton, () => merge.Ask("popup.yes", 0, () => told += "merge "));
        AskTwice(give, give.confirmButton, () => give.Open(() => told += "give", null));
        // Each question adds its own word, so this shows that each was answered once, although
        // each was asked twice.
        Assert.Equal("leave merge give", told);

        void AskTwice(PopupUI popup, Button answer, Action ask)
        {
            ask();
            _driver.Run(1);
            popup.Close();
            // After 0.1 s the popup is still closing. If the end of that closing cleared the
            // callbacks, it would take those of the new question with it, and the click below
            // would tell nothing.
            _driver.Run(0.1f);
            ask();
            _driver.Run(1);
            _driver.Click(answer);
            _driver.Run(0.5f);
        }
    }

    /// <summary>
    /// Whoever presses the confirming key to go on agrees only to what takes nothing from him. A new question belongs
    /// to those that are left out here only if that is true of it.
    /// </summary>
    [Fact]
    public void A_key_that_only_goes_on_gives_nothing_up()
    {
        foreach (ConfirmPopupUI popup in EveryPopup.Get().OfType<ConfirmPopupUI>())
        {
            if (popup is ContinuePopup or AllClearPopup or AccountResultPopup)
                continue;
            string told = "";
            popup.Open(() => told += "yes", () => told += "no");
            // Only one "no" may come of the two presses. A key that still reached the question the
            // second time would give "nono", and one that agreed would leave a "yes".
            for (int presses = 0; presses < 2; presses++)
            {
                _driver.Run(0.5f);
                _driver.Press(Key.Space);
            }
            Assert.True(told == "no", $"{popup}: {told}");
            _driver.Run(0.3f);
        }
    }

    /// <summary>A run is given up after two questions, whose buttons lie in the same place.</summary>
    [Fact]
    public void A_double_click_answers_one_question()
    {
        // Null stands for no answer yet, which has to be told apart from the answer false.
        bool? goesOn = null;
        ContinuePopup first = Popups.Get<ContinuePopup>();
        first.Ask(left: 1, isFromElsewhere: false, answer => goesOn = answer);
        _driver.Run(0.6f);
        Vector2 place = first.cancelButton.Object.Get<Box>().AreaOnCanvas.Middle;
        // These are the answers expected after each tap. The first tap only leads on to the second
        // question, the next comes 0.3 s later and is too early for that one, and the third, 0.6 s
        // after the first, gives the run up.
        foreach (bool? answer in (bool?[])[null, null, false])
        {
            _driver.Tap(place);
            Assert.Equal(answer, goesOn);
            _driver.Run(0.3f);
        }
    }

    /// <summary>A click beside the popup closes it. What lies there on the screen behind can't be taken back.</summary>
    [Fact]
    public void A_double_click_that_closes_a_popup_throws_nothing_away_behind_it()
    {
        // Adds up the amounts handed to the callback, and not the number of taps.
        int thrown = 0;
        DestroyItemPopupUI behind = Popups.Get<DestroyItemPopupUI>();
        behind.PrepareAndOpen(_driver.Find<DataManager>().ItemDB.GetItemByID((int)ItemIDType.Chocolate), 3, count =>
            thrown += count
        );
        _driver.Run(1);
        // Measured before the other popup opens above it, so that all taps fall where the button
        // behind lies.
        Vector2 place = behind.destroyConfirmButton.Object.Get<Box>().AreaOnCanvas.Middle;
        Popups.Open<AllClearPopup>();
        _driver.Run(1);
        // Each pause follows its own tap. The first tap closes the popup in front, the second
        // comes 0.25 s later and must do nothing, and the third, after another 0.6 s, throws one
        // away.
        foreach ((float pause, int expected) in new[] { (0.25f, 0), (0.6f, 0), (0, 1) })
        {
            _driver.Tap(place);
            Assert.Equal(expected, thrown);
            _driver.Run(pause);
        }
    }

    /// <summary>A popup that the player has called himself hears him as soon as it lies still.</summary>
    [Theory]
    [InlineData(Key.D, "")]
    [InlineData(Key.Tab, "yes")]
    public void A_popup_that_comes_into_a_fight_hears_nobody_who_still_strikes(Key before, string answer)
    {
        string told = "";
        _driver.Put<Player>("warrior", 4, 4);
        _driver.Press(before);
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        popup.Open(() => told += "yes", null);
        _driver.Run(0.4f);
        // After Tab the first click answers and ends the loop. After D all five are refused,
        // though they go on for more than a second, because each comes only 0.25 s after the one
        // before.
        for (int blows = 0; blows < 5 && popup.IsOpen; blows++)
            Strike();
        Assert.Equal(answer, told);
        // With the 0.25 s that ended the last blow this makes a rest of 0.55 s, after which the
        // next click counts.
        _driver.Run(0.3f);
        if (popup.IsOpen)
            Strike();
        Assert.Equal("yes", told);

        // A refused click makes the content swell above its own size, while one that answers must
        // leave it as it is.
        void Strike()
        {
            _driver.Click(popup.confirmButton);
            // In vain, but not without an answer.
            Assert.Equal(told == "", popup.contentRoot.Object.LocalScale.X > 1);
            _driver.Run(0.25f);
        }
    }

    /// <summary>The hand on the mouse strikes nobody, unless it has steered the hero, too.</summary>
    [Theory]
    [InlineData(false, "yes")]
    [InlineData(true, "")]
    public void Whoever_has_walked_there_by_keys_means_what_he_clicks(bool steersByMouse, string answer)
    {
        string told = "";
        // Only here do the two cases differ. Both press a key just before the popup comes, but in
        // one of them the mouse has sent a direction as well, and its click is then refused.
        if (steersByMouse)
            Game.Own<ScreenPresses>().TellSent(Direction.Right);
        _driver.Press(Key.D);
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        popup.Open(() => told += "yes", null);
        _driver.Run(0.4f);
        System.Numerics.Vector2 place = _driver.PlaceOf(popup.confirmButton);
        // Press and release are sent apart with the mouse as their pointer, since the test is
        // about which hand has clicked.
        _driver.Touch(InputEvent.Mouse, place);
        _driver.Run(0.05f);
        _driver.Lift(InputEvent.Mouse, place);
        _driver.Run(0.05f);
        // The button trembles only at a press that does nothing.
        Assert.Equal((answer, answer == ""), (told, popup.confirmButton.Object.LocalAngle != 0));
    }

    [Fact]
    public void A_question_of_two_texts_follows_the_language()
    {
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        popup.SetComposedDescription("", "popup.yes", "popup.no", " ");
        Assert.Equal("확인\n취소", popup.descriptionText.Value);
        // Nothing is set again after this, so the popup has to keep the keys of both texts and not
        // just the words made from them.
        Game.Of<Texts>().Language = "en";
        Assert.Equal("OK\nCancel", popup.descriptionText.Value);
        (popup.sweepTicketCostText, popup.sweepTicketOwnedCountText) = (popup.titleText, popup.descriptionText);
        // The title and the description serve as the two labels here. The cost is written with a
        // minus sign, and an owned count below zero is shown as 0.
        popup.SetSweepTicketDisplay(1, -3);
        Assert.Equal(("-1", "Owned: 0"), (popup.titleText.Value, popup.descriptionText.Value));
    }

    [Fact]
    public void A_drag_beside_a_popup_leaves_it_open()
    {
        ConfirmPopupUI popup = Popups.Get<GiveUpPopup>();
        popup.Open(null, null);
        _driver.Run(0.3f);
        _driver.Touch(1, new(60, 60));
        // The finger goes 10 to the side and is lifted only 1 from where it began. Comparing just
        // the two ends would take this for a tap, so the way between them has to count.
        _driver.MoveFinger(1, new(70, 60));
        _driver.Lift(1, new(61, 60));
        Assert.True(popup.IsOpen);
    }

    /// <summary>Above the result of a run they would lie over all covers, and outlive their scene.</summary>
    [Fact]
    public void Popups_return_from_where_one_of_them_had_to_be_seen()
    {
        BlessInfoPopup moved = Popups.Get<BlessInfoPopup>();
        ConfirmPopupUI above = Popups.Get<GiveUpPopup>();
        SceneObject home = above.Object.Parent,
            covers = _driver.Find<TransitionCanvasManager>().Object;
        // Has to come before the popup opens, and the one opened later must follow it to the same
        // parent without being told to.
        moved.MoveToFrontUnder(covers);
        moved.Open();
        _driver.Run(0.5f);
        above.Open(null, null);
        Assert.Equal((covers, covers), (moved.Object.Parent, above.Object.Parent));
        _driver.Run(0.5f);
        Stack.CloseAllPopups();
        _driver.Run(1);
        // Both go home once they have closed, also the one that was only drawn along.
        Assert.Equal((home, home), (moved.Object.Parent, above.Object.Parent));
    }

    [Fact]
    public void A_tab_tells_which_page_is_seen()
    {
        PlaygroundList list = Popups.Get<PlaygroundList>();
        list.Open();
        _driver.Run(0.3f);
        _driver.Click(list.tabs.All[(int)ListFace.Empty]);
        // Only the label of the chosen tab has a colour of its own. The empty page is the third of
        // five.
        Assert.Equal(
            [false, false, true, false, false],
            list.tabs.All.Select(tab => tab.Object.Get<TabFace>()?.label.color is not null)
        );
    }

    [Fact]
    public void Another_scene_in_the_middle_of_everything_leaves_nothing_stuck()
    {
        Popups.Get<GiveUpPopup>().Open(null, null);
        Hub.rewards.Show(ItemIDType.RedHeart, 1);
        Hub.loading.ShowIfSlow(0.2f);
        // This task never ends, so the wheel would turn for good if it outlived the scene that
        // asked for it.
        Hub.loading.ShowDuring(Wait());
        Hub.ShowSystemMessage("Bag full", 1);
        PopupCanvasManager old = Hub;
        _driver.Game.Scenes.Load("playground");
        _driver.Run(1);
        Assert.NotSame(old, Hub);
        // None of these may be left: the old canvas, the pause, the wheel or a clock that stands
        // still.
        Assert.False(
            old.IsAlive || PlayWaits || Hub.loading.loadingPopup.Object.IsActive || _driver.Game.Clock.Scale == 0
        );
        // The new scene has to show rewards again, although one was under way when the old scene
        // went.
        Hub.rewards.Show(ItemIDType.RedHeart, 1);
        _driver.Run(0.5f);
        Assert.True(Popups.Get<RewardPopup>().IsOpen && PlayWaits);

        static IEnumerator Wait()
        {
            while (true)
                yield return null;
        }
    }

    [Fact]
    public void Opening_everything_ten_times_leaves_nothing_behind()
    {
        PopupUI[] popups = [.. EveryPopup.Get()];
        // One round goes before the count, so that anything made just once, at the first opening,
        // isn't taken for something left behind.
        Round();
        int objects = Count(_driver.Game.Tree.Root),
            listeners = CountListeners();
        for (int i = 0; i < 10; i++)
            Round();
        Assert.Equal((objects, listeners), (Count(_driver.Game.Tree.Root), CountListeners()));
        Assert.False(PlayWaits);

        void Round()
        {
            // More than ever lie above each other in play; with all of them at once each picture would take long.
            foreach (PopupUI[] some in popups.Chunk(12))
            {
                foreach (PopupUI popup in some)
                    popup.Open();
                _driver.Run(0.3f);
                // The topmost popup is asked for anew each time, since closing it brings up the
                // one below.
                for (int left = some.Length; left > 0; left--)
                {
                    Stack.CurrentOpenPopup.Close();
                    _driver.Run(0.25f);
                }
            }
        }

        int CountListeners()
        {
            var buttons = new List<Button>();
            // All popups are closed when this is counted, so buttons that are switched off have to
            // be included.
            Hub.Object.GetAllInChildren(buttons, alsoInactive: true);
            return buttons.Sum(Listeners.Of);
        }
    }

    /// <summary>Twice, since the lock of a pressed button is only drawn with the next step.</summary>
    [Fact]
    public void Buttons_bear_presses_before_their_popup_was_given_anything()
    {
        _driver.SignIn("seven");
        SaveLoadDataManager.Instance.InitializeFromLocal();
        foreach (PopupUI popup in EveryPopup.Get())
        {
            var buttons = new List<Button>();
            popup.Object.GetAllInChildren(buttons, alsoInactive: true);
            foreach (Button button in buttons)
            {
                // The button before may have closed the popup, and the next one has to be pressed
                // in an open one.
                if (!popup.IsOpen)
                {
                    popup.Open();
                    _driver.Run(0.5f);
                }
                button.Press();
                button.Press();
                _driver.Step();
            }
            popup.Close();
            _driver.Run(0.4f);
        }
        // A press that fails ends up in the log and doesn't stop the test, so one look at the end
        // covers all popups.
        Assert.Empty(_driver.Log.Errors);
    }

    [Theory]
    [InlineData("ko")]
    [InlineData("en")]
    public void No_text_runs_out_of_its_room(string language)
    {
        Game.Of<Texts>().Language = language;
        // The largest amount there is makes the longest number that the label can be given.
        Popups.Get<RewardPopup>().SetupReward(ItemIDType.RedHeart, int.MaxValue);
        var texts = new List<Text>();
        foreach (SceneObject root in _driver.Game.Tree.Root.Children)
            root.GetAllInChildren(texts, alsoInactive: true);
        // Everything above each text is switched on first, and the layout runs once after that, so
        // that the boxes of closed popups are measured, too.
        foreach (Text text in texts)
            for (SceneObject? at = text.Object; at is not null; at = at.Parent)
                at.IsOn = true;
        _driver.Game.Screens.Layout();
        foreach (Text text in texts)
            if (text.Object.Get<Box>() is { } box)
            {
                System.Numerics.Vector2 wish = text.SizeIn(box.Size);
                // One unit more than the box is allowed in each direction.
                Assert.True(
                    wish.X <= box.Size.X + 1 && wish.Y <= box.Size.Y + 1,
                    $"\"{text.Value}\" of {text.Object} needs {wish}, has {box.Size}"
                );
            }
    }

    /// <summary>
    /// Counts the object itself and everything below it, so one without children gives 1.
    /// </summary>
    static int Count(SceneObject at) => 1 + at.Children.Sum(Count);
}
