/*
 * Checks the screen on which the player rearranges blessings by finger, mouse or keys. Dragging
 * changes only a draft, and the real board follows in a single update when the player confirms or
 * the screen is closed by force, while leaving with Escape drops the draft. The constructor lays
 * two blessings and opens the screen, and the tests use Drag and Confirm to go on from there.
 * Several of them change the board or the window in the middle of this, to see what becomes of the
 * draft.
 */
using System.Numerics;
using Engine;
using Xunit;
using static BlessTag;

public sealed class BlessRearrangeTests : IDisposable
{
    readonly BoardGame _game = new();
    readonly BlessInstance _first,
        _second;
    int _updates;

    public BlessRearrangeTests()
    {
        (_first, _second) = (_game.Lay(0, Power), _game.Lay(1, Time));
        // Subscribed after both blessings were laid, so the count begins at 0 and holds only later
        // changes.
        _game.Driver.Manager<EventManager>().OnBoardUpdated += _ => _updates++;
        PopupCanvasManager.Instance.OpenBlessRearrange();
        _game.Driver.Run(0.5f);
    }

    /// <summary>
    /// Indexed by column and then row, so slot 5 is [2, 1].
    /// </summary>
    BlessInstance?[,] Board => _game.Board.GetCurrentBoardState();

    static BlessRearrangeController Screen => Popups.Get<BlessRearrangePopup>().Object.Get<BlessRearrangeController>();

    static string Help() => Popups.Get<BlessRearrangePopup>().help.Value;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Blessings_change_places_when_the_player_confirms()
    {
        // The first drag swaps the two blessings, and the second takes the first one on from slot
        // 1 to slot 5.
        Drag(0, 1);
        Drag(1, 5);
        // Before confirming, the board is as it was and nobody has been told of a change.
        Assert.Equal((_first, 0), (Board[0, 0], _updates));
        Confirm();
        Assert.Equal((_second, null, _first, 1), (Board[0, 0], Board[1, 0], Board[2, 1], _updates));
    }

    [Fact]
    public void What_a_line_would_lose_or_gain_is_seen_before_it_is_confirmed()
    {
        // Closed and opened again so that the draft begins from a board that already holds the
        // swords.
        Screen.Close();
        _game.Driver.Run(0.5f);
        for (int slot = 3; slot < 6; slot++)
            _game.Lay(slot, "long-sword", Power);
        PopupCanvasManager.Instance.OpenBlessRearrange();
        _game.Driver.Run(0.5f);
        BlessRearrangePopup view = Popups.Get<BlessRearrangePopup>();
        Assert.False(view.plate.IsActive);
        // Taking the sword from slot 3 breaks the middle row, so three swords lose their stronger
        // value. Splitting the text at the mark gives one part more than there are marks, hence
        // the minus one.
        Drag(3, 7);
        Assert.Equal((true, 3), (view.plate.IsActive, view.about.Value.Split("<lost>25%").Length - 1));
    }

    [Fact]
    public void An_altar_opens_the_board_only_for_who_has_blessings_on_it()
    {
        BingoRearrangeAltar altar = _game.Driver.Put<BingoRearrangeAltar>("rearrange-altar", 6, 6);
        Assert.True(Touch());
        _game.Board.RemoveBlessingFromBoard(0, 0);
        _game.Board.RemoveBlessingFromBoard(1, 0);
        Assert.False(Touch());

        bool Touch()
        {
            // A screen that was still open would make the result true without the altar's help.
            Screen.Close();
            _game.Driver.Run(0.5f);
            altar.Interact(_game.Hero);
            _game.Driver.Run(0.5f);
            return Popups.Get<BlessRearrangePopup>().IsOpen;
        }
    }

    [Fact]
    public void An_arrangement_that_is_the_old_one_again_saves_nothing()
    {
        // The same drag twice swaps the blessings and swaps them back, so confirming finds no
        // difference and raises no update.
        Drag(0, 1);
        Drag(0, 1);
        Confirm();
        Assert.Equal((_first, _second, 0), (Board[0, 0], Board[1, 0], _updates));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Only_a_forced_close_keeps_what_was_arranged(bool isForced)
    {
        Drag(0, 8);
        if (isForced)
            Screen.Close();
        else
            _game.Driver.Press(Key.Escape);
        _game.Driver.Run(0.4f);
        // In both cases the popup closes and the clock runs at full speed again. Only the fate of
        // the draft differs.
        Assert.Equal(
            (isForced ? _first : null, 1, false),
            (Board[2, 2], _game.Driver.Game.Clock.Scale, Popups.Get<BlessRearrangePopup>().IsOpen)
        );
    }

    [Fact]
    public void What_comes_onto_the_board_meanwhile_stays_there()
    {
        Drag(0, 4);
        BlessInstance other = _game.Lay(2, Chance);
        Drag(1, 5);
        Confirm();
        // The new blessing restarts the draft from the real board. The drag to slot 4 is
        // forgotten, so the first blessing is back in slot 0 and only the later drag counts.
        Assert.Equal((_first, other, _second), (Board[0, 0], Board[2, 0], Board[2, 1]));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Another_board_ends_it(bool isConfirmed)
    {
        _game.Board.Curses.InitializeCursedSlots([4]);
        Drag(0, 4);
        // The board also changes size right after the confirming click, while the screen may still
        // be busy with it. The draft no longer fits, yet the screen must close and the clock go
        // on.
        if (isConfirmed)
            _game.Driver.Click(Screen.confirmButton);
        _game.Board.SetBoardSize(BingoSize.Size4x4);
        _game.Driver.Run(1.5f);
        Assert.Equal((false, 1), (Popups.Get<BlessRearrangePopup>().IsOpen, _game.Driver.Game.Clock.Scale));
    }

    [Fact]
    public void A_curse_takes_what_was_laid_on_it()
    {
        _game.Board.Curses.InitializeCursedSlots([4]);
        // Remembered so that the warning can be seen to come and go.
        string usual = Help();
        Drag(0, 4);
        // He reads what he would lose, and could still take it back.
        Assert.Equal("저주는 위에 놓은 축복을 먹고 함께 사라집니다.", Help());
        Drag(4, 0);
        Assert.Equal(usual, Help());
        Drag(0, 4);
        Confirm();
        Assert.Equal((null, null, false), (Board[0, 0], Board[1, 1], _game.Board.GetCursedSlots()[4]));
        // The blessing is not merely off the board: the hero no longer owns it.
        Assert.Equal([_second], _game.Owned.MyArtifacts.Values);
    }

    [Fact]
    public void A_joker_is_not_called_lost_on_a_curse_that_it_survives()
    {
        _game.Board.Curses.InitializeCursedSlots([4]);
        BlessInstance joker = _game.Lay(8, new BlessInstance(BoardGame.Record(new JokerBuff(), Scale), 1));
        string usual = Help();
        Drag(8, 4);
        Assert.Equal(usual, Help());
        Confirm();
        // The joker lies on the slot afterwards and the curse is gone, so the warning would have
        // been wrong.
        Assert.Equal((joker, false), (Board[1, 1], _game.Board.GetCursedSlots()[4]));
    }

    [Fact]
    public void A_blessing_in_the_hand_stays_there_when_the_window_changes_its_shape()
    {
        IReadOnlyList<BingoSlotUI> slots = Screen.bingoBoardView_3X3.slots;
        GameDriver driver = _game.Driver;
        Screens screens = driver.Game.Screens;
        // The finger stays down through the resize, so the drag has to survive a new layout.
        driver.Touch(1, driver.PlaceOf(slots[0]));
        driver.MoveFinger(1, driver.PlaceOf(slots[4]));
        screens.Window = new CanvasFit(1280, 720).Window;
        driver.Run(0.3f);
        // Asked for only after the resize, since the slots have moved on the screen.
        Vector2 there = driver.PlaceOf(slots[5]);
        driver.MoveFinger(1, there);
        driver.Run(0.1f);
        // The icon in the hand is larger than a slot, and its size must follow the new layout
        // instead of keeping that of the old window.
        Assert.InRange(
            DraggableIcon.Instance.hand.AreaOnCanvas.Size.X / slots[5].Object.Get<Box>().AreaOnCanvas.Size.X,
            1.2f,
            2
        );
        driver.Lift(1, there);
        driver.Run(0.4f);
        Confirm();
        Assert.Equal((null, _first), (Board[0, 0], Board[2, 1]));
    }

    [Fact]
    public void Keys_stay_at_the_board_until_they_are_led_to_the_button()
    {
        // Left and opened again by way of a key press, so the cursor is expected on slot 0 from
        // the start.
        _game.Driver.Press(Key.Escape);
        _game.Driver.Run(0.5f);
        PopupCanvasManager.Instance.OpenBlessRearrange();
        _game.Driver.Run(0.6f);
        IReadOnlyList<BingoSlotUI> slots = Screen.bingoBoardView_3X3.slots;
        const string Lift = "화살표: 옮기기 · 엔터: 들기",
            Lay = "화살표: 옮기기 · 엔터: 놓기";
        AssertAt(slots[0], Lift);
        Press(Key.Right);
        AssertAt(slots[1], Lift);
        Press(Key.Enter);
        AssertAt(slots[1], Lay);
        // With a blessing in hand the cursor can enter the empty slot 4, where the next Enter lays
        // it down.
        Press(Key.Down);
        Press(Key.Enter);
        AssertAt(slots[4], Lift);
        // On the way to the button nothing is lifted.
        Press(Key.Down);
        // Slot 7 lies below but is empty, so with empty hands Down passes it by and reaches the
        // button.
        AssertAt(Screen.confirmButton, "엔터: 완료");
        Press(Key.Enter);
        Assert.Equal((_first, _second), (Board[0, 0], Board[1, 1]));

        void Press(Key key)
        {
            _game.Driver.Press(key);
            _game.Driver.Run(0.4f);
        }

        // Place and help text are compared together, because the text depends on where the cursor
        // is and whether something is in hand.
        static void AssertAt(Touchable place, string told) =>
            Assert.Equal((place, told), (KeyCursor.Instance.At, Popups.Get<BlessRearrangePopup>().help.Value));
    }

    /// <summary>
    /// Moves a blessing only in the draft. The pause lets the drop finish before the next drag
    /// begins.
    /// </summary>
    void Drag(int from, int to)
    {
        _game.Driver.Drag(Screen.bingoBoardView_3X3.slots[from], Screen.bingoBoardView_3X3.slots[to]);
        _game.Driver.Run(0.2f);
    }

    /// <summary>
    /// Waits for the closing to finish and checks that the game runs again, so no test that
    /// confirms can leave the clock slowed unnoticed.
    /// </summary>
    void Confirm()
    {
        _game.Driver.Click(Screen.confirmButton);
        _game.Driver.Run(1.3f);
        Assert.Equal((false, 1), (Popups.Get<BlessRearrangePopup>().IsOpen, _game.Driver.Game.Clock.Scale));
    }
}
