using System.Numerics;
using Engine;
using Xunit;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

/// <summary>
/// Cards come in the middle of a fight. Presses that were still meant for it must choose none, and a player who wants a
/// card must not wait for it.
/// </summary>
public sealed class HastyPressTests : OfferedCards
{
    /// <summary>In a fight the button may come to lie below the mouse, which still charges the skill.</summary>
    [Theory]
    [InlineData("before", "")]
    [InlineData("fighting", "")]
    [InlineData("rested", "taken 2, closed")]
    public void A_slow_press_chooses_only_if_no_fight_went_on_before(string pressed, string told)
    {
        Vector2 button = new(540, 300);
        if (pressed == "before")
            Driver.Touch(1, button);
        OfferThree();
        for (int blows = 0; pressed == "fighting" && Screen.footer.isLocked; blows++)
        {
            Driver.Press(Key.A);
            Driver.Run(0.3f);
        }
        // They come last of all while something is still held down.
        WaitForButtons(maxSeconds: 6);
        button = Driver.PlaceOf(Screen.selectButton);
        if (pressed == "before")
        {
            Driver.MoveFinger(1, button);
            Driver.Lift(1, button);
        }
        else
            Driver.Tap(button, seconds: 1);
        Driver.Run(0.5f);
        Assert.Equal(told, Told);
    }

    [Fact]
    public void Slow_clicks_in_the_same_place_leaf_through_the_cards_and_past_them()
    {
        OfferThree();
        WaitForButtons();
        Driver.Press(Key.Left);
        Driver.Run(0.4f);
        foreach (string inFront in (string[])["2", "3", KarmaManager.KarmaSkipChoiceId])
        {
            Driver.Tap(new(920, 1060), finger: InputEvent.Mouse);
            Driver.Run(1);
            Assert.Equal(inFront, Row.CurrentChoice.id);
        }
    }

    /// <summary>The next card, or the way past all of them, has come to where the first one lay.</summary>
    [Theory]
    [InlineData(0.05f)]
    [InlineData(0.3f)]
    public void A_second_click_in_the_same_place_means_the_same_card(float pause)
    {
        Vector2 place = new(920, 1060);
        OfferThree();
        WaitForButtons();
        Driver.Press(Key.Left);
        Driver.Run(0.4f);
        Click("2");
        Click("2");
        Driver.MoveFinger(InputEvent.Mouse, new(920, 1200));
        Click("3");
        Click("3");
        for (int steps = 0; steps < 2; steps++)
        {
            Driver.Press(Key.Right);
            Driver.Run(0.4f);
        }
        Assert.True(KarmaManager.IsSkipKarmaChoice(Row.CurrentChoice));

        void Click(string inFront)
        {
            Driver.Tap(place, finger: InputEvent.Mouse);
            Driver.Run(pause);
            Driver.Tap(place, finger: InputEvent.Mouse);
            Driver.Run(0.4f);
            Assert.Equal(inFront, Row.CurrentChoice.id);
        }
    }

    /// <summary>The cards came in the middle of a fight.</summary>
    [Theory]
    [InlineData(Key.A, "1", "")]
    [InlineData(Key.Space, "2", "taken 2")]
    [InlineData(Key.Touch, "2", "taken 2")]
    public void Whoever_still_strikes_moves_and_takes_no_card(Key hand, string inFront, string told)
    {
        OfferThree();
        for (int blows = 0; blows < 7; blows++)
            Strike();
        Assert.Equal(("2", ""), (Row.CurrentChoice.id, Told));
        WaitForButtons();
        Strike();
        Assert.Equal((inFront, told), (Row.CurrentChoice.id, Told));

        void Strike()
        {
            if (hand == Key.Touch)
                Driver.Tap(Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle);
            else
                Driver.Press(hand);
            Driver.Run(0.25f);
        }
    }

    [Theory]
    [InlineData(0.65f, true)]
    [InlineData(0.65f, false)]
    [InlineData(1.3f, false)]
    public void Slow_fighters_take_no_card_either_and_a_player_who_reads_waits_no_longer(float pause, bool reads)
    {
        Driver.Open<FixedCanvasManager>();
        Driver.Tap(new Vector2(540, 1400));
        for (int blows = 0; blows < 3; blows++)
        {
            Driver.Run(pause);
            Driver.Click(Driver.Find<VirtualController>().upButton);
        }
        OfferThree();
        double came = Driver.Game.Clock.RealTime;
        Driver.Run(pause);
        while (!reads && !Driver.Game.Clock.IsRealOver(came + 4))
            Strike();
        Assert.Equal("", Told);
        WaitForButtons();
        if (reads)
            Assert.InRange(Driver.Game.Clock.RealTime - came, 1.7, 2);
        Strike();
        Assert.StartsWith("taken 2", Told);

        void Strike()
        {
            Driver.Tap(Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle);
            Driver.Run(pause);
        }
    }

    /// <summary>The player struck with a key before the cards came.</summary>
    [Fact]
    public void Whoever_walks_on_after_a_blow_moves_no_card()
    {
        Driver.Press(Key.Space);
        OfferThree();
        for (int steps = 0; steps < 10; steps++)
        {
            Driver.Press(steps % 2 == 0 ? Key.A : Key.S);
            Driver.Run(0.2f);
        }
        Assert.Equal(("2", null), (Row.CurrentChoice.id, KeyCursor.Instance.At));
        // A short pause in a fight doesn't mean that it is over.
        Driver.Run(0.2f);
        Driver.Press(Key.A);
        Driver.Run(0.3f);
        Assert.Equal(("2", 0f), (Row.CurrentChoice.id, Screen.filling.Filled));
        Driver.Run(0.8f);
        Driver.Press(Key.A);
        Driver.Run(0.3f);
        Assert.Equal("1", Row.CurrentChoice.id);
    }

    /// <summary>
    /// The cards wait for a pause in the fight. It ends with his next step, on which he has decided before.
    /// </summary>
    /// <param name="letGo">When he lets go of the last key, in seconds after the cards have come.</param>
    /// <param name="next">When he walks on.</param>
    /// <param name="held">How long each of his next presses is.</param>
    [Theory]
    [InlineData(-0.3f, 0.8f, 0.09f)]
    [InlineData(-0.6f, 0.55f, 0.09f)]
    [InlineData(-0.6f, 0.55f, 0.5f)]
    [InlineData(-3, 0.9f, 0.09f)]
    [InlineData(0.3f, 1.2f, 0.09f)]
    [InlineData(1, 1.5f, 0.09f)]
    public void Whoever_walks_on_after_a_pause_moves_no_card(float letGo, float next, float held)
    {
        Driver.KeyDown(Key.A);
        Driver.Run(0.09f);
        if (letGo < 0)
        {
            Driver.KeyUp(Key.A);
            Driver.Run(-letGo);
        }
        OfferThree();
        if (letGo > 0)
        {
            Driver.Run(letGo);
            Driver.KeyUp(Key.A);
        }
        Driver.Run(next - Math.Max(0, letGo));
        foreach (Key key in (Key[])[Key.D, Key.D, Key.A, Key.S, Key.D])
        {
            Driver.Press(key, held);
            Driver.Run(0.2f);
        }
        Assert.Equal(("2", null, ""), (Row.CurrentChoice.id, KeyCursor.Instance.At, Told));
        Driver.Run(0.85f);
        Driver.Press(Key.D);
        Driver.Run(0.3f);
        Assert.Equal("3", Row.CurrentChoice.id);
    }

    /// <summary>He wanted the card in front, and fights on as if he had it.</summary>
    [Theory]
    [InlineData(1.05f, Key.Space)]
    [InlineData(1.2f, Key.Space)]
    [InlineData(1.2f, Key.Touch)]
    [InlineData(1.35f, Key.Space)]
    public void Whoever_chooses_too_early_and_fights_on_loses_no_card(float after, Key hand)
    {
        Driver.Press(Key.D);
        OfferThree();
        Driver.Run(after);
        if (hand == Key.Touch)
            Driver.Tap(Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle);
        else
            Driver.Press(hand);
        foreach (Key key in (Key[])[Key.W, Key.D, Key.S, Key.D, Key.D, Key.Space])
        {
            Driver.Run(0.25f);
            Driver.Press(key);
        }
        Assert.Equal(("2", ""), (Row.CurrentChoice.id, Told));
        Driver.Run(1.1f);
        Driver.Press(Key.D);
        Driver.Press(Key.Enter);
        Assert.Equal("taken 3", Told);
    }

    /// <summary>He charges one skill after the other, and his hands don't rest while they hold a key down.</summary>
    [Theory]
    [InlineData(Key.D)]
    [InlineData(Key.S)]
    public void Whoever_holds_a_key_for_his_skill_moves_no_card(Key key)
    {
        OfferThree();
        for (int skills = 0; skills < 3; skills++)
        {
            Driver.Press(key, 1.3f);
            Driver.Run(0.2f);
        }
        Assert.Equal(("2", null, ""), (Row.CurrentChoice.id, KeyCursor.Instance.At, Told));
        Driver.Run(1.1f);
        Driver.Press(Key.D);
        Driver.Run(0.3f);
        Assert.Equal("3", Row.CurrentChoice.id);
    }

    /// <summary>The button comes to lie where he charges his skills, and such presses are no rest either.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(InputEvent.Mouse)]
    public void Whoever_holds_the_screen_for_his_skill_takes_no_card(int finger)
    {
        OfferThree();
        for (int skills = 0; skills < 3; skills++)
        {
            Driver.Tap(Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle, 1.3f, finger);
            Driver.Run(0.2f);
        }
        Assert.Equal("", Told);
    }

    /// <summary>No fight has an even beat, and this one goes on for longer than anybody waits for a card.</summary>
    [Fact]
    public void After_a_fight_a_pause_is_needed_to_move_the_cards_and_then_each_step_is_seen()
    {
        OfferThree();
        for (int blows = 0; blows < 15; blows++)
            Step(blows % 3 == 0 ? 0.9f : 0.3f);
        Assert.Equal("2", Row.CurrentChoice.id);
        Driver.Run(0.8f);
        Step(0.4f);
        Assert.Equal("3", Row.CurrentChoice.id);
        Assert.Equal("Choose", Screen.selectText.Value);
        Step(0.05f);
        Assert.Equal("Skip", Screen.selectText.Value);
        // The cards are still on their way, and what he has read counts.
        Driver.Press(Key.Enter);
        Assert.Equal($"taken {KarmaManager.KarmaSkipChoiceId}", Told);

        void Step(float pause)
        {
            Driver.Press(Key.D);
            Driver.Run(pause);
        }
    }

    /// <summary>He has called the one beside it, which hasn't come since he was still fighting.</summary>
    [Fact]
    public void Nobody_takes_another_card_than_he_has_called()
    {
        OfferThree();
        for (int blows = 0; blows < 4; blows++)
        {
            Driver.Press(Key.D);
            Driver.Run(0.3f);
        }
        WaitForButtons();
        Driver.Press(Key.Enter);
        Assert.Empty(Told);
        Driver.Press(Key.Enter);
        Assert.Equal("taken 2", Told);
    }

    [Fact]
    public void Cards_that_lie_still_follow_each_key_at_once()
    {
        OfferThree();
        Driver.Run(1.2f);
        Driver.Press(Key.Left);
        Driver.Run(0.25f);
        Assert.Equal("1", Row.CurrentChoice.id);
        // From then on he needn't wait for any of them.
        foreach (string inFront in (string[])["2", "3"])
        {
            Driver.Press(Key.Right);
            Driver.Run(0.1f);
            Assert.Equal(inFront, Row.CurrentChoice.id);
        }
        WaitForButtons();
        // The frame shows which button the confirming key presses.
        Assert.Equal(Screen.selectButton, KeyCursor.Instance.Offered);
    }

    /// <summary>The player clicked on a foe just before the cards came, and then on one card after the other.</summary>
    [Fact]
    public void Each_click_on_a_card_is_answered_and_none_holds_up_the_button()
    {
        Driver.Open<FixedCanvasManager>();
        Driver.Tap(new Vector2(540, 1400));
        Driver.Click(Driver.Find<VirtualController>().upButton);
        OfferThree();
        double came = Driver.Game.Clock.RealTime;
        Driver.StepUntil(() => !Screen.canvasGroup.isLocked, maxSeconds: 1.3f);
        Driver.Step();
        float filled = 0;
        for (int clicks = 0; Screen.footer.isLocked; clicks++)
        {
            Driver.Tap(new Vector2(clicks % 2 == 0 ? 920 : 160, 1060));
            Driver.Run(0.2f);
            Assert.Equal(clicks % 2 == 0 ? "3" : "2", Row.CurrentChoice.id);
            Assert.True(Screen.filling.Filled > filled);
            filled = Screen.filling.Filled;
        }
        Assert.InRange(Driver.Game.Clock.RealTime - came, 1.7, 2.3);
    }

    /// <summary>The player goes on clicking in the room, where the cards lie by now and at last the button.</summary>
    [Fact]
    public void Clicks_that_were_meant_for_the_room_take_no_card()
    {
        OfferThree();
        for (int clicks = 0; clicks < 8; clicks++)
        {
            Driver.Tap(new Vector2(clicks % 2 == 0 ? 920 : 160, 1060), finger: InputEvent.Mouse);
            Driver.Run(0.3f);
        }
        Driver.Tap(Driver.PlaceOf(Screen.selectButton), finger: InputEvent.Mouse);
        Assert.Equal("", Told);
    }

    /// <summary>He steps slowly, and taps one card after the other in the same beat.</summary>
    [Fact]
    public void Whoever_keeps_the_beat_of_the_fight_when_he_looks_at_the_cards_soon_may_take_one()
    {
        const float Beat = 0.85f;
        Driver.Open<FixedCanvasManager>();
        Driver.Tap(new Vector2(540, 1400));
        for (int steps = 0; steps < 3; steps++)
        {
            Driver.Click(Driver.Find<VirtualController>().upButton);
            Driver.Run(Beat);
        }
        OfferThree();
        double came = Driver.Game.Clock.RealTime;
        for (int taps = 0; Screen.footer.isLocked; taps++)
        {
            Driver.Tap(new Vector2(taps % 2 == 0 ? 920 : 160, 1060));
            Driver.Run(Beat);
        }
        Assert.InRange(Driver.Game.Clock.RealTime - came, 2.5, 4);
    }

    /// <summary>The player fought with the mouse until the cards came, and wants the one in front.</summary>
    [Fact]
    public void A_mouse_that_comes_to_the_button_waits_no_longer_for_each_click()
    {
        Driver.Open<FixedCanvasManager>();
        Driver.Tap(new Vector2(540, 1400), finger: InputEvent.Mouse);
        OfferThree();
        double came = Driver.Game.Clock.RealTime;
        Driver.Run(1.2f);
        while (Told == "")
        {
            Driver.Tap(Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle, finger: InputEvent.Mouse);
            Driver.Run(0.2f);
        }
        Assert.InRange(Driver.Game.Clock.RealTime - came, 1.7, 2.3);
    }

    /// <summary>The bell answers until the button is there. No press that comes so early counts later.</summary>
    [Theory]
    [InlineData(Key.Touch)]
    [InlineData(Key.Enter)]
    public void Whoever_chooses_too_early_sees_it_and_the_next_press_counts(Key hand)
    {
        Offer(Card("1", 1));
        Driver.Run(1);
        Assert.Equal(0, Screen.bell.Object.LocalAngle);
        Choose();
        Assert.NotEqual(0, Screen.bell.Object.LocalAngle);
        Driver.Run(0.13f);
        Choose();
        Assert.NotEqual(0, Screen.selectButton.Object.LocalAngle);
        WaitForButtons();
        Driver.Run(0.5f);
        Assert.Equal("", Told);
        Choose();
        Assert.StartsWith("taken 1", Told);

        void Choose()
        {
            if (hand == Key.Touch)
                Driver.Tap(Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle);
            else
                Driver.Press(hand);
            Driver.Run(0.05f);
        }
    }

    /// <summary>He has seen the cards for more than a second, and didn't press before.</summary>
    [Theory]
    [InlineData(Key.Touch, false, "taken 2")]
    [InlineData(Key.Enter, false, "taken 2")]
    [InlineData(Key.Enter, true, "")]
    public void A_press_just_before_the_button_is_full_counts_unless_another_card_is_called(
        Key hand,
        bool callsAnother,
        string told
    )
    {
        OfferThree();
        double came = Driver.Game.Clock.RealTime;
        Driver.Run(1.35f);
        if (hand == Key.Touch)
            Driver.Tap(Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle);
        else
            Driver.Press(hand);
        Assert.Equal((true, ""), (Screen.footer.isLocked, Told));
        if (callsAnother)
            Driver.Press(Key.Left);
        Driver.StepUntil(() => Driver.Game.Clock.IsRealOver(came + 1.85), maxSeconds: 1);
        Assert.Equal((0f, told), (Screen.selectButton.Object.LocalAngle, Told));
    }

    /// <summary>The mouse has moved on to the next foe, and the button has appeared there.</summary>
    [Fact]
    public void A_click_in_the_beat_of_the_fight_on_a_button_that_has_just_appeared_takes_no_card()
    {
        OfferThree();
        while (Screen.filling.Filled < 0.3f)
        {
            Driver.Tap(new Vector2(540, 1700), finger: InputEvent.Mouse);
            Driver.MoveFinger(InputEvent.Mouse, Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle);
            Driver.Run(0.2f);
        }
        Driver.Tap(Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle, finger: InputEvent.Mouse);
        WaitForButtons();
        Driver.Run(0.5f);
        Assert.Equal("", Told);
    }

    /// <summary>He has learnt that new cards lie below, and presses both keys in one go.</summary>
    [Theory]
    [InlineData(1.35f, true)]
    [InlineData(2.5f, true)]
    [InlineData(1.35f, false)]
    [InlineData(2.5f, false)]
    public void Whoever_goes_down_for_new_cards_takes_none_of_these(float after, bool areThereNew)
    {
        int dealt = 0;
        Offer([Card("1", 1), Card("2", 1), Card("3", 1)], areThereNew ? _ => dealt++ : null);
        Driver.Run(after);
        Driver.Press(Key.Down);
        Driver.Run(0.21f);
        Driver.Press(Key.Enter);
        Driver.Run(0.7f);
        Assert.Equal("", Told);
        // The first key may have come too early to be heard by the button.
        if (areThereNew && dealt == 0)
            Driver.Press(Key.Enter);
        Assert.Equal((areThereNew ? 1 : 0, ""), (dealt, Told));
    }

    /// <summary>The click is newer, and there is nothing below to go to.</summary>
    [Fact]
    public void A_click_counts_also_after_a_key_that_went_down_too_early()
    {
        Offer([Card("1", 1), Card("2", 1), Card("3", 1)], null);
        Driver.Run(1.35f);
        Driver.Press(Key.Down);
        Driver.Run(0.21f);
        Driver.Click(Screen.selectButton);
        Driver.Run(0.9f);
        Assert.NotEqual("", Told);
    }

    /// <summary>If none come after all, the old one in front would be taken much later.</summary>
    [Fact]
    public void A_press_while_new_cards_are_awaited_is_refused()
    {
        Offer([Card("1", 1), Card("2", 1), Card("3", 1)], _ => { });
        WaitForButtons();
        Driver.Click(Screen.rerollAdFreeButton);
        Driver.Tap(Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle);
        Driver.Run(0.05f);
        Assert.NotEqual(0, Screen.selectButton.Object.LocalAngle);
    }

    /// <summary>The last card has just turned over, and the popup is still locked.</summary>
    [Fact]
    public void An_arrow_key_moves_the_cards_as_soon_as_they_can_be_seen()
    {
        OfferThree();
        Driver.Run(1.05f);
        Driver.Press(Key.Left);
        WaitForButtons();
        Driver.Press(Key.Enter);
        Assert.Equal("taken 1", Told);
    }

    /// <summary>He reads, and each press in vain must not make him wait for longer.</summary>
    [Fact]
    public void A_new_player_who_has_looked_at_his_first_cards_soon_may_take_one()
    {
        Ways.KnowCards(false);
        OfferThree();
        Driver.Run(0.8f);
        // He can't have read the words yet.
        Driver.Press(Key.Left);
        Driver.Run(2);
        Assert.True(Screen.words.AreShown);
        Driver.Press(Key.Space);
        Assert.False(Screen.words.AreShown);
        foreach (float pause in (float[])[1.9f, 0.8f, 0.5f])
        {
            Assert.Equal("", Told);
            Driver.Run(pause);
            Driver.Press(Key.Enter);
        }
        Assert.StartsWith("taken 2", Told);
    }

    /// <summary>Until now each press has closed a bubble, and the next one lies over the cards.</summary>
    [Theory]
    [InlineData(Key.Space)]
    [InlineData(Key.Touch)]
    public void Whoever_presses_one_bubble_after_the_other_away_takes_no_card_that_he_has_not_read(Key hand)
    {
        Ways.KnowCards(false);
        OfferThree();
        Assert.True(Screen.words.AreShown);
        for (int bubbles = 0; bubbles < 5; bubbles++)
            Press(after: 1.5f);
        Assert.Equal((false, ""), (Screen.words.AreShown, Told));
        Press(after: 3.2f);
        Assert.Equal("taken 2", Told);

        void Press(float after)
        {
            Driver.Run(after);
            if (hand == Key.Touch)
                Driver.Tap(Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle);
            else
                Driver.Press(hand);
        }
    }

    /// <summary>Otherwise it would seem to be locked for good while somebody still strikes.</summary>
    [Fact]
    public void The_button_never_stops_filling_and_is_full_only_when_it_takes_presses()
    {
        OfferThree();
        while (Screen.footer.alpha < 1)
            Strike();
        float dark = 1;
        for (int blows = 0; Screen.footer.isLocked; blows++)
        {
            Assert.InRange(Screen.filling.shade.filled, 0.001f, dark - 0.001f);
            dark = Screen.filling.shade.filled;
            if (blows < 4)
                Strike();
            else
                Driver.Run(0.2f);
        }
        Driver.Step();
        Assert.Equal(0, Screen.filling.shade.filled);

        void Strike()
        {
            Driver.Press(Key.A);
            Driver.Run(0.2f);
        }
    }

    /// <summary>The frame has lain around the other button for a while, and its key was shown.</summary>
    [Fact]
    public void Whoever_has_seen_the_first_button_reaches_new_cards_with_one_step_down()
    {
        int pages = 0;
        Offer([Card("1", 1), Card("2", 1), Card("3", 1)], _ => pages++);
        Driver.Run(1.3f);
        Driver.Press(Key.A);
        WaitForButtons();
        Driver.Run(1.5f);
        Assert.True(Screen.confirmKey.IsActive);
        Driver.Press(Key.Down);
        Driver.Run(0.6f);
        Assert.False(Screen.confirmKey.IsActive);
        Driver.Press(Key.Enter);
        Driver.Run(0.1f);
        Assert.Equal((1, ""), (pages, Told));
    }

    /// <summary>Steps to the side are meant for the cards, wherever the frame lies.</summary>
    [Theory]
    [InlineData(1, "", Key.S, Key.Enter)]
    [InlineData(1, "", Key.S, Key.S, Key.Enter)]
    [InlineData(0, "taken 1, closed", Key.S, Key.A, Key.Enter)]
    [InlineData(0, "taken 2, closed", Key.S, Key.W, Key.Enter)]
    public void A_step_down_reaches_new_cards_at_once_and_any_other_leads_back(
        int expected,
        string told,
        params Key[] keys
    )
    {
        int pages = 0;
        Offer([Card("1", 1), Card("2", 1), Card("3", 1)], _ => pages++);
        WaitForButtons();
        foreach (Key key in keys)
        {
            Driver.Press(key);
            Driver.Run(0.6f);
        }
        Assert.Equal((expected, told), (pages, Told));
    }
}
