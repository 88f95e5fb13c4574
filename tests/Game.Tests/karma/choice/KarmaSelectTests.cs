using System.Numerics;
using Engine;
using Xunit;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

public sealed class KarmaSelectTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");
    readonly GameManager _game;
    readonly Player _hero;
    readonly List<string> _told = [];

    public KarmaSelectTests()
    {
        _game = _driver.Find<GameManager>();
        _hero = _driver.Put<Player>("warrior", 4, 4);
    }

    static KarmaSelectUI Screen => Popups.Get<KarmaSelectUI>();
    static KarmaChoiceUIController Row => Screen.choiceController;
    string Told => string.Join(", ", _told);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void The_card_in_front_is_taken_once_and_the_fight_goes_on()
    {
        Offer(Card("1", 1), Card("2", 3), Card("3", 2));
        Assert.True(_game.InGamePlayPauseCheck());
        WaitForButtons();
        Assert.Equal("2", Row.CurrentChoice.id);
        _driver.Click(Screen.selectButton);
        Assert.Equal("taken 2", Told);
        _driver.Run(0.5f);
        Assert.Equal(
            ("taken 2, closed", false, true),
            (Told, _game.InGamePlayPauseCheck(), _hero.HealthSystem.IsImmortal)
        );
    }

    /// <summary>The player takes the card while the row still moves.</summary>
    [Fact]
    public void The_taken_card_falls_into_the_hero()
    {
        Offer(Card("1", 1), Card("2", 1), Card("3", 1));
        WaitForButtons();
        _driver.Press(Key.Right);
        _driver.StepUntil(() => Row.CurrentChoice.id == "3", 1);
        Screen.selectButton.Press();
        _driver.Run(0.34f);
        Vector2 card = Row.FocusedCard.Object.Get<Box>().AreaOnCanvas.Middle,
            hero = _driver.Find<Camera>().ToCanvas(_hero.Object.Position);
        Assert.InRange(Vector2.Distance(card, hero), 0, 60);
    }

    /// <summary>The board opens over the cards, which then go from below it.</summary>
    [Fact]
    public void A_card_that_opens_the_board_gives_the_HUD_back_after_it()
    {
        Group hud = _driver.Open<FixedCanvasManager>().canvasGroup;
        PopupCanvasManager screens = _driver.Find<PopupCanvasManager>();
        screens.OpenKarmaSelectPopup(() => { }, [Card("1", 1)], null, _ => screens.OpenBlessRearrange());
        _driver.Step();
        WaitForButtons();
        Screen.selectButton.Press();
        _driver.Run(1);
        PopupUI board = Popups.Get<BlessRearrangePopup>();
        Vector2 hero = _driver.Find<Camera>().ToCanvas(_hero.Object.Position),
            place = board.Object.GetInChildren<HeroInSight>().place.AreaOnCanvas.Middle;
        Assert.Equal((true, 0), (board.IsOpen, hud.alpha));
        Assert.InRange(Vector2.Distance(place, hero), 0, 60);
        board.Close();
        _driver.Run(1);
        Assert.Equal((false, 1), (board.IsActive, hud.alpha));
    }

    /// <summary>The card grows, falls and bursts, and not a moment more is lost.</summary>
    [Fact]
    public void He_fights_on_four_tenths_after_the_choice()
    {
        Offer(Card("1", 1));
        WaitForButtons();
        double chosen = _driver.Game.Clock.RealTime;
        Screen.selectButton.Press();
        _driver.WaitForPlay();
        Assert.InRange(_driver.Game.Clock.RealTime - chosen, 0.38, 0.45);
    }

    [Fact]
    public void The_way_past_the_cards_is_named_once_and_whole_in_every_window()
    {
        Offer(Card("1", 1), Card("2", 1), Card("3", 1));
        WaitForButtons();
        Group words = Row.ActiveCards[^1].wayWords;
        foreach (float room in (float[])[0, 60, 130, 200, 300, 400, 600, 1166])
        {
            _driver.Game.Screens.Window = new(new(-room, 0), new(1080 + 2 * room, 1920));
            _driver.Run(0.4f);
            Assert.Equal(1, words.alpha + Screen.wayName.alpha, 0.01f);
            Group seen = words.alpha > 0 ? words : Screen.wayName;
            Assert.InRange(seen.Object.Get<Box>().AreaOnCanvas.Most.X, 0, 1080 + room);
        }
    }

    [Theory]
    [InlineData("swipe")]
    [InlineData("key")]
    [InlineData("tap")]
    public void Finger_mouse_and_keys_move_the_row(string way)
    {
        Offer(Card("1", 1), Card("2", 1), Card("3", 1));
        WaitForButtons();
        if (way == "swipe")
            _driver.Drag(new Vector2(700, 1000), new Vector2(500, 1000));
        else if (way == "key")
            _driver.Press(Key.Right);
        else
            _driver.Tap(new Vector2(920, 1060));
        _driver.Run(0.4f);
        Assert.Equal("3", Row.CurrentChoice.id);
        _driver.Press(Key.Right);
        _driver.Run(0.4f);
        _driver.Press(Key.Right);
        _driver.Run(0.4f);
        Assert.True(KarmaManager.IsSkipKarmaChoice(Row.CurrentChoice));
        _driver.Press(Key.Enter);
        _driver.Run(0.5f);
        Assert.Equal($"taken {KarmaManager.KarmaSkipChoiceId}, closed", Told);
    }

    /// <summary>In a fight the button may come to lie below the mouse, which still charges the skill.</summary>
    [Theory]
    [InlineData("before", "")]
    [InlineData("fighting", "")]
    [InlineData("rested", "taken 2, closed")]
    public void Only_rested_hands_choose_by_a_slow_press(string pressed, string told)
    {
        Vector2 button = new(540, 300);
        if (pressed == "before")
            _driver.Touch(1, button);
        Offer(Card("1", 1), Card("2", 1), Card("3", 1));
        for (int blows = 0; pressed == "fighting" && Screen.footer.isLocked; blows++)
        {
            _driver.Press(Key.A);
            _driver.Run(0.3f);
        }
        WaitForButtons();
        button = _driver.PlaceOf(Screen.selectButton);
        if (pressed == "before")
        {
            _driver.MoveFinger(1, button);
            _driver.Lift(1, button);
        }
        else
            _driver.Tap(button, seconds: 1);
        _driver.Run(0.5f);
        Assert.Equal(told, Told);
    }

    [Fact]
    public void Slow_clicks_in_the_same_place_leaf_through_the_cards_but_not_past_them()
    {
        Offer(Card("1", 1), Card("2", 1), Card("3", 1));
        WaitForButtons();
        _driver.Press(Key.Left);
        _driver.Run(0.4f);
        foreach (string inFront in (string[])["2", "3", "3"])
        {
            _driver.Tap(new(920, 1060), finger: InputEvent.Mouse);
            _driver.Run(1);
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
        Offer(Card("1", 1), Card("2", 1), Card("3", 1));
        WaitForButtons();
        _driver.Press(Key.Left);
        _driver.Run(0.4f);
        Click("2");
        Click("2");
        _driver.MoveFinger(InputEvent.Mouse, new(920, 1200));
        Click("3");
        Click("3");
        for (int steps = 0; steps < 2; steps++)
        {
            _driver.Press(Key.Right);
            _driver.Run(0.4f);
        }
        Assert.True(KarmaManager.IsSkipKarmaChoice(Row.CurrentChoice));

        void Click(string inFront)
        {
            _driver.Tap(place, finger: InputEvent.Mouse);
            _driver.Run(pause);
            _driver.Tap(place, finger: InputEvent.Mouse);
            _driver.Run(0.4f);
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
        Offer(Card("1", 1), Card("2", 1), Card("3", 1));
        for (int blows = 0; blows < 7; blows++)
            Strike();
        Assert.Equal(("2", ""), (Row.CurrentChoice.id, Told));
        WaitForButtons();
        Strike();
        Assert.Equal((inFront, told), (Row.CurrentChoice.id, Told));

        void Strike()
        {
            if (hand == Key.Touch)
                _driver.Tap(Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle);
            else
                _driver.Press(hand);
            _driver.Run(0.25f);
        }
    }

    [Theory]
    [InlineData(0.65f, true)]
    [InlineData(0.65f, false)]
    [InlineData(1.3f, false)]
    public void Slow_hands_take_no_card_either_and_whoever_stops_to_read_waits_for_nothing(float pause, bool reads)
    {
        _driver.Open<FixedCanvasManager>();
        _driver.Tap(new Vector2(540, 1400));
        for (int blows = 0; blows < 3; blows++)
        {
            _driver.Run(pause);
            _driver.Click(_driver.Find<VirtualController>().upButton);
        }
        Offer(Card("1", 1), Card("2", 1), Card("3", 1));
        double came = _driver.Game.Clock.RealTime;
        _driver.Run(pause);
        while (!reads && !_driver.Game.Clock.IsRealOver(came + 4))
            Strike();
        Assert.Equal("", Told);
        WaitForButtons();
        if (reads)
            Assert.InRange(_driver.Game.Clock.RealTime - came, 1.7, 2);
        Strike();
        Assert.StartsWith("taken 2", Told);

        void Strike()
        {
            _driver.Tap(Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle);
            _driver.Run(pause);
        }
    }

    /// <summary>The player struck with a key before the cards came.</summary>
    [Fact]
    public void Whoever_walks_on_after_a_blow_moves_no_card()
    {
        _driver.Press(Key.Space);
        Offer(Card("1", 1), Card("2", 1), Card("3", 1));
        for (int steps = 0; steps < 10; steps++)
        {
            _driver.Press(steps % 2 == 0 ? Key.A : Key.S);
            _driver.Run(0.2f);
        }
        Assert.Equal(("2", null), (Row.CurrentChoice.id, KeyCursor.Instance.At));
        // A short pause in his fight is none.
        _driver.Run(0.2f);
        _driver.Press(Key.A);
        _driver.Run(0.3f);
        Assert.Equal(("2", 0f), (Row.CurrentChoice.id, Screen.filling.Filled));
        _driver.Run(0.8f);
        _driver.Press(Key.A);
        _driver.Run(0.3f);
        Assert.Equal("1", Row.CurrentChoice.id);
    }

    /// <summary>No fight has an even beat, and this one goes on for longer than anybody waits for a card.</summary>
    [Fact]
    public void Only_rested_hands_move_the_cards_and_only_a_second_step_gives_them_away()
    {
        Offer(Card("1", 1), Card("2", 1), Card("3", 1));
        for (int blows = 0; blows < 15; blows++)
            Step(blows % 3 == 0 ? 0.9f : 0.3f);
        Assert.Equal("2", Row.CurrentChoice.id);
        _driver.Run(0.8f);
        Step(0.4f);
        Assert.Equal("3", Row.CurrentChoice.id);
        Vector2 place = Front();
        Step(0.1f);
        Assert.True(Front().X < place.X - 20);
        _driver.Run(0.3f);
        Assert.Equal(("3", place), (Row.CurrentChoice.id, Front()));
        Step(0.4f);
        Assert.True(KarmaManager.IsSkipKarmaChoice(Row.CurrentChoice));

        Vector2 Front() => Row.FocusedCard.Object.Get<Box>().AreaOnCanvas.Middle;

        void Step(float pause)
        {
            _driver.Press(Key.D);
            _driver.Run(pause);
        }
    }

    [Fact]
    public void Whoever_has_waited_until_they_lie_still_moves_them_at_once()
    {
        Offer(Card("1", 1), Card("2", 1), Card("3", 1));
        _driver.Run(1.2f);
        _driver.Press(Key.Left);
        _driver.Run(0.25f);
        Assert.Equal("1", Row.CurrentChoice.id);
        // From then on he needn't wait for any of them.
        foreach (string inFront in (string[])["2", "3"])
        {
            _driver.Press(Key.Right);
            _driver.Run(0.1f);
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
        _driver.Open<FixedCanvasManager>();
        _driver.Tap(new Vector2(540, 1400));
        _driver.Click(_driver.Find<VirtualController>().upButton);
        Offer(Card("1", 1), Card("2", 1), Card("3", 1));
        double came = _driver.Game.Clock.RealTime;
        _driver.StepUntil(() => !Screen.canvasGroup.isLocked, maxSeconds: 1.3f);
        float filled = 0;
        for (int clicks = 0; Screen.footer.isLocked; clicks++)
        {
            _driver.Tap(new Vector2(clicks % 2 == 0 ? 920 : 160, 1060));
            _driver.Run(0.2f);
            Assert.Equal(clicks % 2 == 0 ? "3" : "2", Row.CurrentChoice.id);
            Assert.True(Screen.filling.Filled > filled);
            filled = Screen.filling.Filled;
        }
        Assert.InRange(_driver.Game.Clock.RealTime - came, 1.7, 2.3);
    }

    /// <summary>The player fought with the mouse until the cards came, and wants the one in front.</summary>
    [Fact]
    public void A_mouse_that_comes_to_the_button_waits_no_longer_for_each_click()
    {
        _driver.Open<FixedCanvasManager>();
        _driver.Tap(new Vector2(540, 1400), finger: InputEvent.Mouse);
        Offer(Card("1", 1), Card("2", 1), Card("3", 1));
        double came = _driver.Game.Clock.RealTime;
        _driver.Run(1.2f);
        while (Told == "")
        {
            _driver.Tap(Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle, finger: InputEvent.Mouse);
            _driver.Run(0.2f);
        }
        Assert.InRange(_driver.Game.Clock.RealTime - came, 1.7, 2.3);
    }

    /// <summary>The bell answers until the button is there. No early press counts later.</summary>
    [Theory]
    [InlineData(Key.Touch)]
    [InlineData(Key.Enter)]
    public void Whoever_chooses_too_early_sees_it_and_the_next_press_counts(Key hand)
    {
        Offer(Card("1", 1));
        _driver.Run(1);
        Assert.Equal(0, Screen.bell.Object.LocalAngle);
        Choose();
        Assert.NotEqual(0, Screen.bell.Object.LocalAngle);
        _driver.Run(0.4f);
        Choose();
        Assert.NotEqual(0, Screen.selectButton.Object.LocalAngle);
        WaitForButtons();
        _driver.Run(0.5f);
        Assert.Equal("", Told);
        Choose();
        Assert.StartsWith("taken 1", Told);

        void Choose()
        {
            if (hand == Key.Touch)
                _driver.Tap(Screen.selectButton.Object.Get<Box>().AreaOnCanvas.Middle);
            else
                _driver.Press(hand);
            _driver.Run(0.05f);
        }
    }

    [Fact]
    public void Only_a_card_ends_it()
    {
        Offer(Card("1", 1));
        // These presses were still meant for the fight.
        foreach (Key key in (ReadOnlySpan<Key>)[Key.Space, Key.Enter, Key.Right, Key.Escape])
            _driver.Press(key);
        WaitForButtons();
        _driver.Press(Key.Escape);
        _driver.Tap(new Vector2(60, 1500));
        _driver.Run(0.5f);
        Assert.Equal(("", true, "1"), (Told, Screen.IsOpen, Row.CurrentChoice.id));
    }

    [Fact]
    public void New_cards_come_once()
    {
        int pages = 0;
        Offer([Card("1", 1), Card("2", 1), Card("3", 1)], deliver =>
        {
            pages++;
            deliver([Card("4", 1), Card("5", 1), Card("6", 1)]);
        });
        WaitForButtons();
        _driver.Click(Screen.rerollAdFreeButton);
        _driver.Run(0.1f);
        _driver.Click(Screen.rerollAdFreeButton);
        WaitForButtons();
        Assert.Equal(
            (1, "5", false, 4),
            (pages, Row.CurrentChoice.id, Screen.rerollAdFreeButton.Object.IsOn, Row.ActiveCards.Count)
        );
    }

    /// <summary>
    /// A step of the fight leads the frame down to the buttons, and the next ones are meant for the cards.
    /// </summary>
    [Theory]
    [InlineData(0, Key.S, Key.A, Key.Enter)]
    [InlineData(1, Key.S, Key.S, Key.Enter)]
    public void Only_the_second_step_down_reaches_new_cards(int expected, params Key[] keys)
    {
        int pages = 0;
        Offer([Card("1", 1), Card("2", 1), Card("3", 1)], _ => pages++);
        WaitForButtons();
        foreach (Key key in keys)
        {
            _driver.Press(key);
            _driver.Run(0.6f);
        }
        Assert.Equal((expected, expected == 0 ? "taken 1, closed" : ""), (pages, Told));
    }

    /// <summary>
    /// Without an ad the same cards stay, and the player may try again. A second answer of an ad changes nothing.
    /// </summary>
    [Theory]
    [InlineData("watched", "5", 1)]
    [InlineData("failed", "2", 0)]
    [InlineData("closed", "2", 0)]
    public void Where_there_are_advertisements_new_cards_cost_one(string how, string inFront, int pagesTurned)
    {
        SlowAds ads = SlowAds.For(_driver);
        int pages = 0;
        Offer([Card("1", 1), Card("2", 1), Card("3", 1)], deliver =>
        {
            pages++;
            deliver([Card("4", 1), Card("5", 1), Card("6", 1)]);
        });
        WaitForButtons();
        Assert.False(Screen.rerollAdFreeButton.Object.IsOn);
        _driver.Click(Screen.rerollButton);
        if (how == "watched")
            ads.Reward?.Invoke();
        if (how == "failed")
            ads.Failed?.Invoke();
        ads.Closed?.Invoke();
        ads.Closed?.Invoke();
        ads.Reward?.Invoke();
        _driver.Run(0.1f);
        WaitForButtons();
        Assert.Equal(
            (pagesTurned, inFront, pages == 0),
            (pages, Row.CurrentChoice.id, Screen.rerollButton.Object.IsOn)
        );
    }

    /// <summary>The card may lead to a screen of its own, which then lies above.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Closed_from_outside_it_tells_its_end_once(bool isCovered)
    {
        Offer(Card("1", 1));
        WaitForButtons();
        if (isCovered)
        {
            Popups.Open<GiveUpPopup>();
            _driver.Run(0.5f);
            Screen.Close();
            Assert.True(_game.InGamePlayPauseCheck());
        }
        else
            _driver.Find<UIManager>().ForceCloseAll();
        _driver.Run(0.5f);
        Assert.Equal("closed", Told);
    }

    [Fact]
    public void Another_choice_can_follow_at_once()
    {
        _driver
            .Find<PopupCanvasManager>()
            .OpenKarmaSelectPopup(() => Offer(Card("next", 2)), [Card("first", 1)], null, null);
        WaitForButtons();
        _driver.Click(Screen.selectButton);
        _driver.Run(0.5f);
        WaitForButtons();
        Assert.Equal(("next", true), (Row.CurrentChoice.id, _game.InGamePlayPauseCheck()));
    }

    /// <summary>With the numbers of a row that nobody has changed.</summary>
    [Theory]
    [InlineData(0.15f, 0.97f, 0.9175f, 0.25f)]
    [InlineData(2, 0.8f, 0.45f, 0)]
    public void What_lies_aside_is_smaller_and_dimmer(float spacings, float scale, float alpha, float glow)
    {
        Row.cardSpacing = 400;
        Row.unfocusedScale = 0.8f;
        Row.unfocusedAlpha = 0.45f;
        Offer(Card("1", 1), Card("2", 1), Card("3", 1));
        WaitForButtons();
        int card = spacings > 1 ? 3 : 1;
        if (card == 1)
        {
            // The finger holds the card aside and does not let go.
            _driver.Game.Screens.Down(0, new Vector2(540, 1000));
            _driver.Game.Screens.Move(0, new Vector2(540 - 24 - 60, 1000));
        }
        KarmaChoiceUIController.ChoiceCard seen = Row.ActiveCards[card];
        Assert.Equal(
            (scale, alpha, glow),
            (
                MathF.Round(seen.Object.LocalScale.X, 4),
                MathF.Round(seen.canvasGroup.alpha, 4),
                MathF.Round(seen.glowImage.tint.A, 4)
            )
        );
    }

    [Theory]
    [InlineData("Foes' speed\r\n", "3 floors", "Foes' speed\n(3 floors)")]
    [InlineData("", "3 floors", "(3 floors)")]
    [InlineData(null, "", "")]
    public void A_curse_says_for_how_long(string? description, string duration, string text) =>
        Assert.Equal(text, KarmaDescriptionSuffix.Compose(description, duration));

    [Theory]
    [InlineData(5, 7, 0)]
    [InlineData(5, -1, 5)]
    [InlineData(0, 1, 0)]
    public void Floors_are_counted_down(int duration, int elapsed, int left) =>
        Assert.Equal(
            left,
            new KarmaChoiceData
            {
                negativeDurationFloors = duration,
                negativeElapsedFloors = elapsed,
            }.NegativeRemainingFloors
        );

    /// <summary>Every card of the game, in every language, in the card that stands in front.</summary>
    [Fact]
    public void Every_card_can_be_read()
    {
        List<string> wrong = [];
        foreach (GameLanguage language in _driver.Content.All<GameLanguage>().Where(language => language.isComplete))
        {
            Game.Of<Texts>().Language = language.Name;
            foreach (KarmaCardEffect effect in _driver.Content.All<KarmaCardEffect>())
            {
                Text text = Description(effect);
                text.Object.Get<Box>().LayoutNow();
                Vector2 room = text.Object.Get<Box>().Size,
                    size = text.SizeIn(room);
                if (size.X > room.X + 1 || size.Y > room.Y + 1 || text.Value.Contains('{'))
                    wrong.Add($"{language.Name}, {effect.EffectId}: {text.Value} takes {size} of {room}");
            }
        }
        Assert.Empty(wrong);
    }

    Text Description(KarmaCardEffect effect)
    {
        bool isGain = effect is KarmaPositiveEffect;
        Screen.Prepare(
            null,
            [
                new()
                {
                    id = "1",
                    grade = 1,
                    positiveEffectId = isGain ? effect.EffectId : "",
                    negativeEffectId = isGain ? "" : effect.EffectId,
                    negativeDurationFloors = 5,
                },
            ],
            null,
            null
        );
        return isGain ? Row.cards[0].positiveDescriptionLabel : Row.cards[0].negativeDescriptionLabel;
    }

    static KarmaChoiceData Card(string id, int grade) =>
        new()
        {
            id = id,
            grade = grade,
            positiveEffectId = $"KarmaPositiveAttackBoostEffect_G{grade}",
            negativeEffectId = $"KarmaNegativeMaxHpReductionEffect_G{grade}",
            negativeDurationFloors = 3,
        };

    void Offer(params KarmaChoiceData[] cards) => Offer(cards, null);

    void Offer(KarmaChoiceData[] cards, Action<Action<List<KarmaChoiceData>>>? reroll)
    {
        _driver
            .Find<PopupCanvasManager>()
            .OpenKarmaSelectPopup(() => _told.Add("closed"), cards, reroll, card => _told.Add($"taken {card.id}"));
        _driver.Step();
    }

    void WaitForButtons() =>
        _driver.StepUntil(() => Screen is { canvasGroup.isLocked: false, footer.isLocked: false }, maxSeconds: 4);
}
