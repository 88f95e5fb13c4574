/*
 * Checks the rules of the board: which slots form a line, what a completed line gives to grades
 * and colours, and how blessings may move. Most tests build their own BoardGame, lay blessings
 * that share tags and read grades, completed lines or frame colours. Laying a blessing recomputes
 * the grades, but tags or karma changed directly need RefreshBingoGradesAndNotify first.
 * CompleteTopRow prepares the row that three of the tests start from.
 */
using Engine;
using Xunit;
using static BlessTag;

public sealed class BingoManagerTests
{
    /// <summary>
    /// A slot is its column plus the side times its row. On a side of 3, Row3 and Col3 do not exist
    /// and give no slots, while DiagTopRight starts at 2 and goes on in steps of 2.
    /// </summary>
    [Theory]
    [InlineData(3, BingoLine.Row1, "3 4 5")]
    [InlineData(3, BingoLine.Row3, "")]
    [InlineData(3, BingoLine.Col3, "")]
    [InlineData(3, BingoLine.DiagTopRight, "2 4 6")]
    [InlineData(4, BingoLine.Col3, "3 7 11 15")]
    [InlineData(4, BingoLine.DiagTopLeft, "0 5 10 15")]
    [InlineData(4, BingoLine.DiagTopRight, "3 6 9 12")]
    public void Lines_have_their_slots(int side, BingoLine line, string slots) =>
        Assert.Equal(slots, string.Join(' ', BingoLines.SlotsOf(line, side)));

    [Fact]
    public void A_complete_line_makes_its_blessings_stronger()
    {
        using var game = new BoardGame();
        BlessInstance[] row = CompleteTopRow(game);
        Assert.Equal([BingoLine.Row0], game.Board.CompletedLines);
        // The blessing that matches everything grows in all its own tags, the others in what they share.
        Assert.Equal(
            [(1, 1, 0), (1, 1, 0), (1, 0, 1)],
            row.Select(one => (one.GetGradeForTag(Power), one.GetGradeForTag(Time), one.GetGradeForTag(Scale)))
        );
    }

    [Fact]
    public void A_complete_line_has_the_colours_of_its_tags()
    {
        using var game = new BoardGame();
        CompleteTopRow(game);
        TagColorMapping colours = game.Board.colorMapping;
        Assert.Equal(colours.GetColorByTag(Power), game.Board.GetFrameColorForSlot(0));
        // The blessing that matches everything is framed in the colour of Oblivion, not in that of
        // a tag it was laid with.
        Assert.Equal(colours.GetColorByTag(Oblivion), game.Board.GetFrameColorForSlot(2));
        Assert.Equal(colours.noneBingoColor, game.Board.GetFrameColorForSlot(3));
        Assert.Equal(Color.White, game.Board.GetFrameColorForSlot(9)); // No slot of this board.
        Assert.Equal(Power, game.Board.GetBingoTagForSlot(1));
        // Slot 4 is in no completed line, so it has no tag to show.
        Assert.Null(game.Board.GetBingoTagForSlot(4));
    }

    [Fact]
    public void A_joker_completes_no_line_as_long_as_it_is_one()
    {
        using var game = new BoardGame();
        BlessInstance[] row = CompleteTopRow(game);
        game.Board.RemoveBlessingFromBoard(1, 0);
        // The joker carries the very tag the row needs, and still the row stays incomplete.
        game.Lay(1, new BlessInstance(BoardGame.Record(new JokerBuff(), Power), 1));
        Assert.Empty(game.Board.CompletedLines);
        Assert.Equal(0, row[0].GetGradeForTag(Power));
    }

    [Fact]
    public void The_result_of_a_run_shows_the_board()
    {
        using var game = new BoardGame();
        // The diagonal is a completed line, so its slots have a frame in the colour of Power.
        foreach (int slot in (int[])[0, 4, 8])
            game.Lay(slot, "long-sword", Power);
        ResultPanel panel = game.Driver.Find<TransitionCanvasManager>().resultPanel;
        panel.Show(false, null);
        BingoSlotUI[] slots = panel.defeatBoardView3x3.slots;
        Color power = game.Board.colorMapping.GetColorByTag(Power),
            none = game.Board.colorMapping.noneBingoColor;
        // The first five slots are enough to see both kinds: 0 and 4 show a sword, while 1 to 3
        // have no picture and the plain colour.
        Assert.Equal(
            [("icons/sword", power), (null, none), (null, none), (null, none), ("icons/sword", power)],
            slots[..5].Select(slot => (slot.blessImage?.picture?.Name, slot.frameImage.tint))
        );
    }

    [Fact]
    public void Karma_changes_what_lines_are_worth()
    {
        using var game = new BoardGame();
        BlessInstance middle = game.Lay(4, Power);
        foreach (int slot in (int[])[3, 5])
            game.Lay(slot, Power);
        // One line is normally worth 1 grade, and the bonus of 1 makes it worth 2.
        KarmaRuntimeModifiers.AddBingoTagEfficiencyBonus(Power, 1);
        game.Board.RefreshBingoGradesAndNotify();
        Assert.Equal(2, middle.GetGradeForTag(Power));
        KarmaRuntimeModifiers.BingoEffectsDisabled = true;
        game.Board.RefreshBingoGradesAndNotify();
        // Disabling takes away the grades only. The line still counts as completed and, as checked
        // next, keeps its colour.
        Assert.Equal((0, 1), (middle.GetGradeForTag(Power), game.Board.CompletedLines.Count));
        Assert.NotEqual(game.Board.colorMapping.noneBingoColor, game.Board.GetFrameColorForSlot(4));
        KarmaRuntimeModifiers.BingoEffectsDisabled = false;
        foreach (int slot in (int[])[0, 1, 2, 6, 7, 8])
            game.Lay(slot, Power);
        // The middle slot lies on four of the eight lines. At 2 grades each that would be 8, so 3
        // is where the grade stops.
        Assert.Equal((3, 8), (middle.GetGradeForTag(Power), game.Board.CompletedLines.Count));
    }

    [Fact]
    public void Blessings_move_to_free_slots_only()
    {
        using var game = new BoardGame();
        BlessInstance first = game.Lay(0, Power),
            second = game.Lay(1, Power);
        int updates = 0;
        game.Driver.Manager<EventManager>().OnBoardUpdated += _ => updates++;
        // Four attempts that must change nothing: a move to a taken slot, a move to a column
        // outside the board, and a placement for both cases.
        game.Board.MoveBlessing(0, 0, 1, 0);
        game.Board.MoveBlessing(0, 0, 3, 0);
        game.Board.PlaceBlessing(first, 1, 0);
        game.Board.PlaceBlessing(first, 0, 3);
        Assert.Equal(0, updates);
        // A single update is raised for the whole move, although two slots change.
        game.Board.MoveBlessing(0, 0, 2, 2);
        Assert.Equal(
            (1, first, second, null),
            (
                updates,
                game.Board.GetCurrentBoardState()[2, 2],
                game.Board.GetCurrentBoardState()[1, 0],
                game.Board.GetCurrentBoardState()[0, 0]
            )
        );
    }

    [Fact]
    public void What_the_hero_does_not_own_is_forgotten()
    {
        using var game = new BoardGame();
        game.Lay(4, "long-sword", Power);
        (game.Save.Runtime.bingo3x3[0], game.Save.Runtime.bingo3x3[1]) = ("nobody's", "");
        // Spawning reads the saved board again. The unknown id and the empty one are dropped,
        // leaving only the sword's slot filled.
        game.Spawn();
        Assert.Equal(1, game.Save.Runtime.bingo3x3.Count(slot => !string.IsNullOrEmpty(slot)));

        // A board of another size begins empty, and the hero loses the blessings that lay on the old one.
        game.Board.SetBoardSize(BingoSize.Size4x4);
        game.Board.SetBoardSize(BingoSize.Size3x3);
        // The way back to the first size restores nothing, neither the owned blessings nor their
        // records in the save.
        Assert.Equal((0, 0), (game.Owned.MyArtifacts.Count, game.Save.Runtime.blessings.Count));
        Assert.All(game.Save.Runtime.bingo3x3, Assert.Null);
    }

    /// <summary>Two blessings that share two tags, and one that matches everything.</summary>
    static BlessInstance[] CompleteTopRow(BoardGame game)
    {
        BlessInstance[] row = [game.Lay(0, Power, Time), game.Lay(1, Time, Power), game.Lay(2, Power, Scale)];
        // Replaces the tag after laying, which does not recompute the grades, so the refresh below
        // is needed before the row is read.
        row[2].ForceSetTag(Oblivion);
        game.Board.RefreshBingoGradesAndNotify();
        return row;
    }
}
