/*
 * Checks how curses are laid on the slots of a blessing board, lifted from them and moved about.
 * Each test makes its own BoardGame, sets the curses with InitializeCursedSlots, which replaces
 * those that lay there, calls the operation in question on Board.Curses and reads the outcome from
 * GetCursedSlots. Cursed turns those flags into slot numbers, which start at 0. The two tests
 * about the reduction enter the camp first, since it is bound to the current stay.
 */
using Xunit;
using static BlessTag;

public sealed class BoardCursesTests
{
    /// <summary>
    /// The same 3 is passed for both sizes, yet a 4x4 board without rewards expects 5, so the size
    /// counts too. One reward brings the 3x3 board from 3 down to 2. Seven on the 4x4 board still
    /// leave 1, although 5 - 7 would be below zero.
    /// </summary>
    [Theory]
    [InlineData(BingoSize.Size3x3, 0, 3)]
    [InlineData(BingoSize.Size3x3, 1, 2)]
    [InlineData(BingoSize.Size4x4, 0, 5)]
    [InlineData(BingoSize.Size4x4, 7, 1)]
    public void A_board_begins_with_its_curses_once(BingoSize size, int rewards, int expected)
    {
        using var game = new BoardGame(size);
        game.Reach(rewards);
        game.Board.Curses.EnsureCursedSlotsInitializedIfEmpty(3, true);
        // The spread copies the flags, so the comparison below is with the state before the second
        // call, whatever array the board hands out.
        bool[] first = [.. game.Board.GetCursedSlots()];
        game.Board.Curses.EnsureCursedSlotsInitializedIfEmpty(3, true);
        Assert.Equal(expected, first.Count(isCursed => isCursed));
        Assert.Equal(first, game.Board.GetCursedSlots());

        // The player has lifted all curses, so none comes back.
        game.Board.Curses.InitializeCursedSlots([]);
        // Without this count an empty board would get curses, as it did at the start of the test.
        game.Save.ActiveRun.inventory.karmaShopSessionCursesRemovedCount = 1;
        game.Board.Curses.EnsureCursedSlotsInitializedIfEmpty(3, true);
        Assert.DoesNotContain(true, game.Board.GetCursedSlots());
    }

    [Fact]
    public void A_curse_takes_what_lies_on_it_but_for_jokers()
    {
        using var game = new BoardGame();
        var cleansed = new List<int>();
        // Another hero would add -1, so the list of slots checks the hero as well.
        game.Driver.Manager<EventManager>().OnCursedSlotCleansed += (hero, slot) =>
            cleansed.Add(hero == game.Hero ? slot : -1);
        BlessInstance lost = game.Lay(1, Power),
            joker = game.Lay(4, new BlessInstance(BoardGame.Record(new JokerBuff(), Scale), 1));
        game.Lay(5, Time);
        // Slot 1 holds a plain blessing, 4 a joker and 7 nothing, so each case is met once. 99
        // lies outside the nine slots and has to be passed over.
        game.Board.Curses.InitializeCursedSlots([1, 4, 7, 99]);
        game.Board.Curses.ResolveCursedSlotsWithBlessings();
        Assert.Equal([1, 4], cleansed);
        // Nothing lay on slot 7 to pay for the curse, so it stays.
        Assert.Equal([7], Cursed(game));
        Assert.Equal(
            (2, null, joker),
            (
                game.Owned.MyArtifacts.Count,
                game.Board.GetCurrentBoardState()[1, 0],
                game.Board.GetCurrentBoardState()[1, 1]
            )
        );
        // The joker stays on its slot but gains the tag Oblivion ahead of its own.
        Assert.Equal([Oblivion, Scale], joker.ActiveTags);
        Assert.DoesNotContain(game.Save.Runtime.blessings, record => record.instanceId == lost.InstanceID);
        game.Board.Curses.CleanseSlot(7);
        // No curse is left here, so this call must not raise the event again: 7 appears once in
        // the list.
        game.Board.Curses.CleanseSlot(7);
        Assert.Equal([1, 4, 7], cleansed);
    }

    [Fact]
    public void Empty_slots_lose_their_curses_first_and_the_camp_remembers()
    {
        using var game = new BoardGame();
        game.EnterCamp();
        game.Lay(7, Power);
        game.Lay(8, Power);
        game.Board.Curses.InitializeCursedSlots([0, 1, 5, 7, 8]);
        game.Save.Camp.Board.KeepCurses();
        Assert.True(game.Board.Curses.ReconcileStartingCurseReductionForCurrentCamp());
        // Curses on 0, 1 and 5 have no blessing on them. The two that are lifted both come from
        // these three.
        Assert.Equal([0, 7, 8], Cursed(game));
        Assert.Equal([0, 7, 8], BoardGame.Places(game.Save.Progress.campRunStartCursedSlots3x3));
        // The reduction has been made for this stay, so a second call does nothing and says so.
        Assert.False(game.Board.Curses.ReconcileStartingCurseReductionForCurrentCamp());
    }

    [Fact]
    public void Each_time_the_camp_shows_it_the_same_curses_are_lifted()
    {
        using var game = new BoardGame();
        game.EnterCamp();
        game.Lay(7, Power);
        game.Lay(8, Power);
        game.Reach(1);
        var taken = new List<string>();
        for (int i = 0; i < 2; i++)
        {
            // Laying the curses anew lets the reduction be applied again. Without that, the second
            // call in each round finds nothing to do.
            game.Board.Curses.InitializeCursedSlots([0, 1, 3, 7, 8]);
            Assert.True(game.Board.Curses.TryApplyStartingCurseReductionToCurrentSlots(out bool[]? removed));
            // Slots 0, 1 and 3 are empty and must all be cleared. Whether 7 or 8 goes too is left
            // open, but both rounds have to agree on it, which is why the whole lists are
            // compared.
            Assert.True(removed[0] && removed[1] && removed[3]);
            taken.Add(string.Join(' ', BoardGame.Places(removed)));
            Assert.False(game.Board.Curses.TryApplyStartingCurseReductionToCurrentSlots(out removed));
            Assert.Null(removed);
        }
        Assert.Equal(taken[0], taken[1]);
    }

    [Fact]
    public void Curses_come_go_and_move_by_chance()
    {
        using var game = new BoardGame(BingoSize.Size4x4);
        BoardCurses curses = game.Board.Curses;
        curses.InitializeCursedSlots([2]);
        curses.AddRandomCursedSlots(3);
        Assert.Equal(4, Cursed(game).Count);
        curses.RerollAllCursedSlots();
        curses.MoveRandomCursedSlot();
        Assert.Equal(4, Cursed(game).Count);
        // Asking for more than there are lifts all of them, and the move that follows must bear a
        // board without curses.
        curses.CleanseRandomCursedSlots(99);
        curses.MoveRandomCursedSlot();
        Assert.Empty(Cursed(game));
    }

    [Fact]
    public void A_slot_with_a_blessing_a_lock_or_a_curse_is_not_free()
    {
        using var game = new BoardGame(BingoSize.Size4x4);
        game.Lay(0, Power);
        game.Board.SetLockedSlots([1, 2], notifyBoardUpdated: false);
        game.Board.Curses.CurseSlot(3);
        // One slot goes to the blessing, two to the locks and one to the curse. None of them
        // overlap, so 12 of 16 remain.
        Assert.Equal(4 * 4 - 4, game.Board.CountUnlockedEmptyBlessingSlots());
    }

    static List<int> Cursed(BoardGame game) => BoardGame.Places(game.Board.GetCursedSlots());
}
