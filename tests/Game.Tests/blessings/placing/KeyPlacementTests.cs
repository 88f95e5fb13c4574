using Engine;
using Xunit;
using static BlessTag;

/// <summary>Blessings that keys lay on the board.</summary>
public sealed class KeyPlacementTests : IDisposable
{
    readonly BoardGame _game = new();
    readonly List<string> _told = [];

    static BlessBingoPopup View => Popups.Get<BlessBingoPopup>();
    static BlessBingoPopupController Screen => PopupCanvasManager.Instance.blessBingoPopupController;

    public void Dispose() => _game.Dispose();

    /// <summary>Keys hold the blessing from the start, over the first free slot.</summary>
    [Fact]
    public void Return_and_return_again_lay_a_blessing()
    {
        _game.Lay(0, Power);
        BlessInstance next = OfferToKeys();
        Assert.Equal((View.CurrentBoard.slots[1], true), (DraggableIcon.Instance.Over, View.keys.IsActive));
        Press(Key.Enter);
        Assert.Equal(next, View.CurrentBoard.slots[1].GetCurrentBless());
        _game.Driver.Press(Key.Enter);
        _game.Driver.Run(0.6f);
        Assert.Equal(["confirmed", "closed", "disabled"], _told);
    }

    /// <summary>The board comes after a card, and he has decided on his next two steps before.</summary>
    [Fact]
    public void Steps_that_were_meant_for_the_room_move_no_blessing()
    {
        _game.Driver.Press(Key.D);
        _game.Driver.Run(1);
        Screen.Open(_game.Hero, new BlessInstance(_game.Driver.Content.Get<Bless>("long-sword"), 1));
        _game.Driver.Run(0.3f);
        _game.Driver.Press(Key.D, 0.09f);
        _game.Driver.Run(0.2f);
        _game.Driver.Press(Key.D, 0.09f);
        _game.Driver.Run(1);
        Assert.Equal(View.CurrentBoard.slots[0], DraggableIcon.Instance.Over);
    }

    /// <summary>The player sees the blessing over the slot, and takes the mouse only to confirm.</summary>
    [Fact]
    public void What_keys_hold_over_a_slot_is_laid_there_by_a_click_on_confirm()
    {
        BlessInstance next = OfferToKeys();
        _game.Driver.MoveFinger(InputEvent.Mouse, _game.Driver.PlaceOf(View.ConfirmButton));
        _game.Driver.Click(View.ConfirmButton);
        _game.Driver.Run(0.6f);
        Assert.Equal((next, "confirmed"), (_game.Board.GetCurrentBoardState().At(0), _told.FirstOrDefault()));
    }

    /// <summary>
    /// He takes the mouse to it, whether he means the blessing over the slot or the circle where it has just lain.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_mouse_drags_what_keys_hold_over_a_slot_to_where_the_player_wants_it(bool isFromCircle)
    {
        BlessInstance next = OfferToKeys();
        BingoSlotUI seen = View.CurrentBoard.slots[0],
            wanted = View.CurrentBoard.slots[7];
        Assert.Equal(seen, DraggableIcon.Instance.Over);
        BingoSlotUI from = isFromCircle ? View.SourceBlessSlot : seen;
        _game.Driver.MoveFinger(InputEvent.Mouse, _game.Driver.PlaceOf(from));
        _game.Driver.Run(0.1f);
        _game.Driver.Drag(from, wanted);
        Assert.Equal((null, next), (seen.GetCurrentBless(), wanted.GetCurrentBless()));
    }

    /// <summary>
    /// The player puts the blessing back and reads about it. Then he lifts it, carries it past the lower row of the
    /// board, lays it down and confirms.
    /// </summary>
    [Fact]
    public void Keys_carry_a_blessing_too()
    {
        BlessInstance next = OfferToKeys();
        Press(Key.Escape);
        Assert.Equal(next, View.SourceBlessSlot.GetCurrentBless());
        Press(Key.Enter, Key.Enter);
        _game.Driver.Run(0.4f);
        Assert.True(Popups.Get<BlessInfoPopup>().IsOpen);
        Press(Key.Escape);
        _game.Driver.Run(0.4f);
        Press(Key.Enter, Key.W, Key.W, Key.Enter, Key.Enter);
        _game.Driver.Run(0.6f);
        Assert.Equal(["confirmed", "closed", "disabled"], _told);
        Assert.Contains(next, _game.Board.GetCurrentBoardState().Cast<BlessInstance?>());
    }

    /// <summary>
    /// A blessing that is led from its circle onto the board is held over a free slot, and never over a lock.
    /// </summary>
    [Fact]
    public void Keys_lead_a_blessing_to_a_free_slot_and_past_locked_ones()
    {
        _game.Lay(0, Power);
        _game.Board.SetLockedSlots([1, 4, 5, 6, 7, 8], notifyBoardUpdated: true);
        OfferToKeys();
        foreach (
            (Key key, BingoSlotUI over) in new[]
            {
                (Key.Escape, null),
                (Key.Enter, View.SourceBlessSlot),
                // The nearest row comes first.
                (Key.W, View.CurrentBoard.slots[3]),
                (Key.W, View.CurrentBoard.slots[0]),
                (Key.D, View.CurrentBoard.slots[2]),
                (Key.A, View.CurrentBoard.slots[0]),
                (Key.S, View.CurrentBoard.slots[3]),
                // Further down the blessing would be left behind, which takes a second press too.
                (Key.S, View.CurrentBoard.slots[3]),
                (Key.S, View.RemoveSlot),
            }
        )
        {
            Press(key);
            Assert.Equal((key, over), (key, DraggableIcon.Instance.IsShown ? DraggableIcon.Instance.Over : null));
        }
    }

    /// <summary>One more press would have fed the blessing to the curse.</summary>
    [Fact]
    public void Where_only_a_cursed_slot_is_free_keys_leave_a_blessing_in_its_circle()
    {
        for (int slot = 0; slot < 8; slot++)
            _game.Lay(slot, Power);
        _game.Board.Curses.InitializeCursedSlots([8]);
        BlessInstance next = OfferToKeys();
        _game.Driver.Run(1);
        Assert.Equal(View.SourceBlessSlot, KeyCursor.Instance.At);
        for (int press = 0; press < 2; press++)
        {
            _game.Driver.Press(Key.Enter);
            _game.Driver.Run(0.5f);
        }
        Assert.Null(View.CurrentBoard.slots[8].GetCurrentBless());
        Assert.Equal((next, ""), (View.SourceBlessSlot.GetCurrentBless(), string.Concat(_told)));
        // The presses have only told what it is. Once the player lifts it, keys lead it to the cursed slot.
        foreach (Key key in new[] { Key.Escape, Key.Enter, Key.W })
        {
            _game.Driver.Press(key);
            _game.Driver.Run(0.4f);
        }
        Assert.Equal(View.CurrentBoard.slots[8], DraggableIcon.Instance.Over);
    }

    /// <summary>A potion is wasted anywhere but on a curse.</summary>
    [Fact]
    public void Without_a_curse_keys_hold_a_potion_over_no_slot()
    {
        OfferPotionToKeys();
        Assert.False(DraggableIcon.Instance.IsShown);
        Assert.Equal(View.SourceBlessSlot, KeyCursor.Instance.At);
    }

    [Fact]
    public void Keys_hold_a_potion_over_a_curse_and_the_board_says_that_it_lifts_it()
    {
        _game.Board.Curses.InitializeCursedSlots([4, 6]);
        OfferPotionToKeys();
        Assert.Equal(View.CurrentBoard.slots[4], DraggableIcon.Instance.Over);
        Assert.Equal("<style=highlight>정화 물약</style>", View.help.Value);
        Press(Key.Enter);
        Assert.Equal("물약이 이 칸의 저주를 풉니다", View.help.Value);
        _game.Driver.Press(Key.Enter);
        _game.Driver.Run(1.5f);
        Assert.False(_game.Board.Curses.IsSlotCursed(4));
        Assert.True(_game.Board.Curses.IsSlotCursed(6));
    }

    /// <summary>Until now Space has gone on to the next words, so he may press it once too often.</summary>
    [Fact]
    public void While_he_is_taught_arrows_move_a_blessing_at_once_but_keys_lay_it_only_after_he_can_have_read_of_it()
    {
        SaveLoadDataManager.Instance.Progress.currentStage = StageType.Tutorial;
        TutorialManager.Instance.SetTutorialBlessBingoMandatorySlotIndex(1);
        _game.Driver.Press(Key.Space);
        BlessInstance next = _game.Offer(Power);
        foreach ((Key key, int over) in new[] { (Key.Right, 2), (Key.Space, 2), (Key.Left, 1), (Key.Space, 1) })
        {
            _game.Driver.Press(key);
            // The board nods at a key that came too early.
            Assert.Equal(key == Key.Space, View.contentRoot.Object.LocalScale.X > 1);
            _game.Driver.Run(0.2f);
            Assert.Equal((View.CurrentBoard.slots[over], false), (DraggableIcon.Instance.Over, View.keys.IsActive));
        }
        _game.Driver.Run(1);
        Assert.True(View.keys.IsActive);
        Press(Key.Space);
        Assert.Equal(next, View.CurrentBoard.slots[1].GetCurrentBless());
    }

    /// <summary>The curse is explained over the board, and each sign asks for one press of the key on it.</summary>
    [Fact]
    public void What_a_lesson_over_the_board_asks_for_is_answered_at_the_first_press()
    {
        GameDriver driver = _game.Driver;
        TeachOfCurse();
        SystemMessageUI words = PopupCanvasManager.Instance.systemMessageUI;
        // He means to put the blessing down, as before.
        driver.Press(Key.Enter);
        driver.Run(0.2f);
        Assert.Equal((false, false), (words.IsShowing, View.keys.IsActive));
        driver.StepUntil(() => driver.Find<SlotPointer>()?.key.IsActive == true, 2);
        driver.Press(Key.Space);
        driver.Run(0.2f);
        Assert.True(words.IsShowing);
        driver.StepUntil(() => words.waitsForTap.IsActive, 2);
        driver.Press(Key.Space);
        driver.Run(0.3f);
        Assert.Equal((false, View.CurrentBoard.slots[2]), (words.IsShowing, DraggableIcon.Instance.Over));
    }

    /// <summary>The player can't lay it before the lesson lets him.</summary>
    [Fact]
    public void While_a_lesson_speaks_over_the_board_Escape_asks_for_no_blessing()
    {
        TeachOfCurse();
        Press(Key.Escape, Key.Escape);
        Assert.False(PopupCanvasManager.Instance.messages.systemMessageUIType2.IsShowing);
    }

    /// <summary>A press too many cost a player her blessing.</summary>
    [Fact]
    public void An_arrow_leads_a_blessing_over_a_curse_at_once_but_it_takes_two_confirmations_to_feed_it()
    {
        _game.Board.Curses.InitializeCursedSlots([1]);
        BlessInstance next = OfferToKeys();
        Press(Key.D);
        Assert.Equal(View.CurrentBoard.slots[1], DraggableIcon.Instance.Over);
        Press(Key.Enter, Key.Enter, Key.Enter);
        _game.Driver.Run(0.6f);
        Assert.Equal(
            ("저주가 이 축복을 먹어 버립니다. 그래도 괜찮으면 한 번 더 확정하세요", next, 0),
            (_game.Driver.Message, View.CurrentBoard.slots[1].GetCurrentBless(), _told.Count)
        );
        Press(Key.Enter);
        _game.Driver.Run(2);
        Assert.Equal(("confirmed", false), (_told.FirstOrDefault(), _game.Board.Curses.IsSlotCursed(1)));
    }

    /// <summary>Whoever read only afterwards what he had lost felt cheated.</summary>
    [Fact]
    public void What_a_blessing_would_push_out_is_left_behind_before_his_eyes_and_returns_when_it_moves_on()
    {
        BlessInstance old = _game.Lay(0, Power);
        OfferToKeys();
        _game.Driver.Run(1);
        foreach (
            (Key key, BlessInstance? left) in new[] { (Key.A, old), (Key.D, null), (Key.A, old), (Key.Enter, old) }
        )
        {
            Press(key);
            Assert.Equal((key, left), (key, View.RemoveSlot.GetCurrentBless()));
        }
    }

    /// <summary>Else the camp would wait for ever for a finger to leave the screen, and hold the hero.</summary>
    [Fact]
    public void Keys_let_go_of_a_blessing_whose_board_closes()
    {
        OfferToKeys();
        Assert.True(_game.Driver.Game.Screens.IsPressed);
        Screen.Close();
        _game.Driver.Run(1);
        Assert.False(_game.Driver.Game.Screens.IsPressed);
    }

    [Fact]
    public void A_key_that_still_leads_the_hero_to_the_altar_moves_no_blessing()
    {
        _game.Driver.KeyDown(Key.D);
        _game.Offer(Power);
        _game.Driver.Run(1);
        Assert.Equal(View.CurrentBoard.slots[0], DraggableIcon.Instance.Over);
    }

    [Fact]
    public void As_long_as_the_board_waits_for_calm_hands_it_tells_of_no_keys()
    {
        _game.Driver.Press(Key.D);
        Screen.Open(_game.Hero, new(_game.Driver.Content.Get<Bless>("long-sword"), 1));
        for (int step = 0; step < 15; step++)
        {
            _game.Driver.Press(Key.D);
            _game.Driver.Run(0.15f);
            Assert.Equal(DraggableIcon.Instance.IsShown, View.keys.IsActive);
        }
        Assert.True(View.keys.IsActive);
    }

    [Fact]
    public void Escape_tells_that_the_blessing_still_waits_and_leads_from_any_slot_to_the_button_that_ends_it()
    {
        OfferToKeys();
        Press(Key.Escape, Key.Escape);
        Assert.Equal("먼저 축복을 판에 놓으세요", _game.Driver.Message);
        Press(Key.Enter, Key.W, Key.Enter);
        _game.Driver.Press(Key.Escape);
        // The frame lies there already, so the board nods.
        Assert.True(View.contentRoot.Object.LocalScale.X > 1);
        KeyCursor.Instance.Offer(View.CurrentBoard.slots[0]);
        Press(Key.Escape);
        Assert.Equal(View.ConfirmButton, KeyCursor.Instance.At);
    }

    /// <summary>In a wide window the button lies right below the light and the place for what is left behind.</summary>
    [Fact]
    public void From_the_light_keys_lead_to_what_is_left_behind_and_are_told_what_they_do()
    {
        _game.Driver.Game.Screens.Window = new CanvasFit(1280, 720).Window;
        OfferToKeys();
        Press(Key.Escape);
        Assert.Equal("화살표: 옮기기 · 엔터: 들기", View.keys.Value);
        Press(Key.A);
        Assert.Equal(View.RemoveSlot, KeyCursor.Instance.At);
    }

    /// <summary>Offers a blessing to a player whose last press was a key, and waits until keys hold it.</summary>
    BlessInstance OfferToKeys()
    {
        _game.Driver.Press(Key.Space);
        BlessInstance blessing = _game.Offer(Power, _told);
        _game.Driver.Run(0.5f);
        return blessing;
    }

    /// <summary>A lesson explains the curse on the only slot for a blessing that keys hold.</summary>
    void TeachOfCurse()
    {
        TutorialManager lessons = TutorialManager.Instance;
        SaveLoadDataManager.Instance.Progress.currentStage = StageType.Tutorial;
        lessons.IsTutorialActive = true;
        lessons.SetTutorialBlessBingoMandatorySlotIndex(2);
        _game.Board.Curses.InitializeCursedSlots([2]);
        _game.Driver.Press(Key.Enter);
        _game.Offer(Power);
        Assert.True(lessons.StartTutorialSequence(TutorialStepType.UnlockCurseSlot, _game.Hero.Object));
    }

    void OfferPotionToKeys()
    {
        _game.Driver.Press(Key.Space);
        Screen.Open(_game.Hero, new(_game.Driver.Content.Get<Bless>("purification-potion"), 1));
        _game.Driver.Run(1);
    }

    void Press(params Key[] keys)
    {
        foreach (Key key in keys)
        {
            _game.Driver.Press(key);
            _game.Driver.Run(0.1f);
        }
    }
}
