/*
 * Plays the karma card screen inside a started game and checks what the player sees and what the
 * callbacks report. Most tests offer cards, wait until the buttons unlock, act through the driver,
 * let time run and then compare the row, the pause or the told events. The wait matters, because
 * input before it is ignored. The base class collects the told events, so their order and number
 * are checked along with their content. The last test fills the card directly, without opening the
 * screen, to measure its texts.
 */
using System.Numerics;
using Engine;
using Xunit;
using KarmaChoiceData = KarmaChoiceUIController.KarmaChoiceData;

public sealed class KarmaSelectTests : OfferedCards
{
    [Fact]
    public void The_card_in_front_is_taken_once_and_the_fight_goes_on()
    {
        // With three cards the middle one starts in front, so "2" is current although its grade
        // differs from its neighbours'.
        Offer(Card("1", 1), Card("2", 3), Card("3", 2));
        Assert.True(GameManager.Instance.InGamePlayPauseCheck());
        WaitForButtons();
        Assert.Equal("2", Row.CurrentChoice.id);
        Driver.Click(Screen.selectButton);
        // The choice is told at once, while "closed" follows only within the next half second.
        Assert.Equal("taken 2", Told);
        Driver.Run(0.5f);
        Assert.Equal(
            ("taken 2, closed", false, true),
            (Told, GameManager.Instance.InGamePlayPauseCheck(), Hero.HealthSystem.IsImmortal)
        );
    }

    /// <summary>The player takes the card while the row still moves.</summary>
    [Fact]
    public void The_taken_card_falls_into_the_hero()
    {
        OfferThree();
        WaitForButtons();
        Driver.Press(Key.Right);
        // Stops at the first step in which "3" is current, so the row has not come to rest when
        // the button is pressed.
        Driver.StepUntil(() => Row.CurrentChoice.id == "3", 1);
        Screen.selectButton.Press();
        // The fight goes on about 0.4 seconds after a choice, so at 0.34 the card is near the end
        // of its fall but still there to be measured.
        Driver.Run(0.34f);
        Vector2 card = Row.FocusedCard.Object.Get<Box>().AreaOnCanvas.Middle,
            hero = Driver.Find<Camera>().ToCanvas(Hero.Object.Position);
        Assert.InRange(Vector2.Distance(card, hero), 0, 60);
    }

    /// <summary>The board opens over the cards, which then go from below it.</summary>
    [Fact]
    public void A_card_that_opens_the_board_gives_the_HUD_back_after_it()
    {
        Group hud = Driver.Open<FixedCanvasManager>().canvasGroup;
        PopupCanvasManager screens = Driver.Find<PopupCanvasManager>();
        // Taking the card opens the board from within the callback, so the board is already up
        // while the card screen closes below it.
        screens.OpenKarmaSelectPopup(() => { }, [Card("1", 1)], null, _ => screens.OpenBlessRearrange());
        Driver.Step();
        WaitForButtons();
        Screen.selectButton.Press();
        Driver.Run(1);
        PopupUI board = Popups.Get<BlessRearrangePopup>();
        Vector2 hero = Driver.Find<Camera>().ToCanvas(Hero.Object.Position),
            place = board.Object.GetInChildren<HeroInSight>().place.AreaOnCanvas.Middle;
        // The HUD must stay hidden although the card screen has ended, because the board still
        // needs the space. It returns only after the board closes.
        Assert.Equal((true, 0), (board.IsOpen, hud.alpha));
        Assert.InRange(Vector2.Distance(place, hero), 0, 60);
        board.Close();
        Driver.Run(1);
        Assert.Equal((false, 1), (board.IsActive, hud.alpha));
    }

    /// <summary>The card grows, falls and bursts, and not a moment more is lost.</summary>
    [Fact]
    public void The_fight_goes_on_four_tenths_of_a_second_after_the_choice()
    {
        Offer(Card("1", 1));
        WaitForButtons();
        // Read right before the press, so that the measured span holds the whole way from choice
        // to running fight.
        double chosen = Driver.Game.Clock.RealTime;
        Screen.selectButton.Press();
        Driver.WaitForPlay();
        Assert.InRange(Driver.Game.Clock.RealTime - chosen, 0.38, 0.45);
    }

    /// <summary>
    /// The name stands either on the last card or on the screen itself. The two opacities must add
    /// up to 1, so one appears only as far as the other fades.
    /// </summary>
    [Fact]
    public void The_way_to_refuse_all_cards_is_named_once_and_can_be_read_in_every_window()
    {
        OfferThree();
        WaitForButtons();
        Group words = Row.ActiveCards[^1].wayWords;
        foreach (float room in (float[])[0, 60, 130, 200, 300, 400, 600, 1166])
        {
            // The window grows equally on both sides of the 1080 wide canvas: a room of 60 reaches
            // from -60 to 1140, which is also the right limit for the words.
            Driver.Game.Screens.Window = new(new(-room, 0), new(1080 + 2 * room, 1920));
            Driver.Run(0.4f);
            Assert.Equal(1, words.alpha + Screen.wayName.alpha, 0.01f);
            Group seen = words.alpha > 0 ? words : Screen.wayName;
            Assert.InRange(seen.Object.Get<Box>().AreaOnCanvas.Most.X, 0, 1080 + room);
        }
    }

    /// <summary>The next click would otherwise meet another card than the one that the player saw there.</summary>
    [Theory]
    [InlineData(0, true)]
    [InlineData(1166, false)]
    public void Cards_slide_only_where_a_window_has_no_room_for_all(float room, bool slides)
    {
        Driver.Game.Screens.Window = new(new(-room, 0), new(1080 + 2 * room, 1920));
        OfferThree();
        WaitForButtons();
        // Index 2 is card "3", the right neighbour of the one in front. The tap makes it current
        // in both windows, but only the narrow one may move it by more than 40.
        Button card = Row.ActiveCards[2].button;
        Vector2 place = Driver.PlaceOf(card);
        Driver.Tap(place);
        Driver.Run(0.4f);
        Assert.Equal(("3", slides), (Row.CurrentChoice.id, Vector2.Distance(place, Driver.PlaceOf(card)) > 40));
    }

    /// <summary>
    /// Each way moves the row one card to the right, from "2" to "3".
    /// </summary>
    [Theory]
    [InlineData("swipe")]
    [InlineData("key")]
    [InlineData("tap")]
    public void Finger_mouse_and_keys_move_the_row(string way)
    {
        OfferThree();
        WaitForButtons();
        if (way == "swipe")
            Driver.Drag(new Vector2(700, 1000), new Vector2(500, 1000));
        else if (way == "key")
            Driver.Press(Key.Right);
        else
            Driver.Tap(new Vector2(920, 1060));
        Driver.Run(0.4f);
        Assert.Equal("3", Row.CurrentChoice.id);
        Driver.Press(Key.Right);
        Driver.Run(0.4f);
        // The first press reached the card that refuses all. This one finds no further card, and
        // the row must stay there instead of starting over.
        Driver.Press(Key.Right);
        Driver.Run(0.4f);
        Assert.True(KarmaManager.IsSkipKarmaChoice(Row.CurrentChoice));
        Driver.Press(Key.Enter);
        Driver.Run(0.5f);
        Assert.Equal($"taken {KarmaManager.KarmaSkipChoiceId}, closed", Told);
    }

    [Fact]
    public void Only_a_chosen_card_closes_the_screen()
    {
        // A single card is followed by the refusing one, so an early Right that counted would show
        // as another current card, and an early Enter or Space as a told choice.
        Offer(Card("1", 1));
        // These presses were still meant for the fight.
        foreach (Key key in (ReadOnlySpan<Key>)[Key.Space, Key.Enter, Key.Right, Key.Escape])
            Driver.Press(key);
        WaitForButtons();
        Driver.Press(Key.Escape);
        Driver.Tap(new Vector2(60, 1500));
        Driver.Run(0.5f);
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
        Driver.Click(Screen.rerollAdFreeButton);
        // The second click comes after only 0.1 seconds, while the new cards are still arriving,
        // and must not ask for another page.
        Driver.Run(0.1f);
        Driver.Click(Screen.rerollAdFreeButton);
        WaitForButtons();
        // The row holds the three new cards and the refusing one, which makes 4, with the middle
        // one, "5", in front again.
        Assert.Equal(
            (1, "5", false, 4),
            (pages, Row.CurrentChoice.id, Screen.rerollAdFreeButton.Object.IsOn, Row.ActiveCards.Count)
        );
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
        // The ads answer only when the test calls them, so their answers can come in any order.
        // They are set up before the offer, and the free button is then off.
        SlowAds ads = SlowAds.For(Driver);
        int pages = 0;
        Offer([Card("1", 1), Card("2", 1), Card("3", 1)], deliver =>
        {
            pages++;
            deliver([Card("4", 1), Card("5", 1), Card("6", 1)]);
        });
        WaitForButtons();
        Assert.False(Screen.rerollAdFreeButton.Object.IsOn);
        Driver.Click(Screen.rerollButton);
        if (how == "watched")
            ads.Reward?.Invoke();
        if (how == "failed")
            ads.Failed?.Invoke();
        // After each outcome come two closings and a late reward. For "watched" the reward must
        // not count twice, and for "failed" and "closed" it must not count at all.
        ads.Closed?.Invoke();
        ads.Closed?.Invoke();
        ads.Reward?.Invoke();
        Driver.Run(0.1f);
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
    public void A_screen_that_something_else_closes_tells_its_end_once(bool isCovered)
    {
        Offer(Card("1", 1));
        WaitForButtons();
        if (isCovered)
        {
            Popups.Open<GiveUpPopup>();
            Driver.Run(0.5f);
            Screen.Close();
            // The card screen is closed but the popup above it is still open, so the fight must
            // stay paused.
            Assert.True(GameManager.Instance.InGamePlayPauseCheck());
        }
        else
            Driver.Find<UIManager>().ForceCloseAll();
        Driver.Run(0.5f);
        // No card was taken, so only the closing is told, and only once.
        Assert.Equal("closed", Told);
    }

    [Fact]
    public void Another_choice_can_follow_at_once()
    {
        // The closing callback itself offers the next card, so a new choice opens while the first
        // is just ending. The pause must hold for the second one.
        Driver
            .Find<PopupCanvasManager>()
            .OpenKarmaSelectPopup(() => Offer(Card("next", 2)), [Card("first", 1)], null, null);
        WaitForButtons();
        Driver.Click(Screen.selectButton);
        Driver.Run(0.5f);
        WaitForButtons();
        Assert.Equal(("next", true), (Row.CurrentChoice.id, GameManager.Instance.InGamePlayPauseCheck()));
    }

    /// <summary>With the numbers of a row that nobody has changed.</summary>
    [Theory]
    [InlineData(0.15f, 0.97f, 0.9175f, 0.25f)]
    [InlineData(2, 0.8f, 0.45f, 0)]
    public void What_lies_aside_is_smaller_and_dimmer(float spacings, float scale, float alpha, float glow)
    {
        // Set before the cards are offered, so that the expected values rest on these numbers and
        // not on the row's current settings.
        Row.cardSpacing = 400;
        Row.unfocusedScale = 0.8f;
        Row.unfocusedAlpha = 0.45f;
        OfferThree();
        WaitForButtons();
        // The row starts with index 1 in front. Index 3 is two spacings away, yet gets just the
        // full unfocused values, so the effect stops growing by then.
        int card = spacings > 1 ? 3 : 1;
        if (card == 1)
        {
            // The finger holds the card aside and does not let go.
            Driver.Game.Screens.Down(0, new Vector2(540, 1000));
            // Of the 84 moved, 60 count: 60 / 400 is 0.15 of a spacing. The scale is then 1 - 0.15
            // * 0.2 = 0.97 and the opacity 1 - 0.15 * 0.55 = 0.9175.
            Driver.Game.Screens.Move(0, new Vector2(540 - 24 - 60, 1000));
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

    /// <summary>Every card of the game, in every language, in the card that stands in front.</summary>
    [Fact]
    public void Every_card_can_be_read()
    {
        // Gathers all failures before asserting, so one run names each text that does not fit.
        List<string> wrong = [];
        foreach (GameLanguage language in Driver.Content.All<GameLanguage>().Where(language => language.isComplete))
        {
            Game.Of<Texts>().Language = language.Name;
            foreach (KarmaCardEffect effect in Driver.Content.All<KarmaCardEffect>())
            {
                Text text = Description(effect);
                // No frame runs between filling the card and measuring, so the layout has to be
                // forced before the size is read.
                text.Object.Get<Box>().LayoutNow();
                Vector2 room = text.Object.Get<Box>().Size,
                    size = text.SizeIn(room);
                // One unit of overhang is tolerated for rounding. A brace left in the text means
                // that a placeholder was not filled.
                if (size.X > room.X + 1 || size.Y > room.Y + 1 || text.Value.Contains('{'))
                    wrong.Add($"{language.Name}, {effect.EffectId}: {text.Value} takes {size} of {room}");
            }
        }
        Assert.Empty(wrong);
    }

    /// <summary>
    /// Puts one effect alone on the first card and returns the label that shows it. Each call
    /// refills the same card, so the label must be measured before the next call.
    /// </summary>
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
}
