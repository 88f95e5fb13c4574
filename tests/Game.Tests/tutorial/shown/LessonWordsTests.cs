/*
 * Checks how the words of a lesson are shown, placed and ended by the player's presses.
 * BeginLesson starts a step on the first floor, and the tests then tap, drag or press keys and
 * look at the bubble, the current step or the hero's cell. Time matters here: the same tap makes a
 * line nod or closes it, depending on how long it has been open.
 */
using Engine;
using Xunit;

public sealed class LessonWordsTests : OnFirstFloor
{
    /// <summary>No press between two lines is lost without an answer.</summary>
    [Fact]
    public void A_line_that_is_tapped_too_early_stays_and_nods()
    {
        BeginLesson(TutorialStepType.Bless);
        SpeechBubbleUI bubble = Driver.Find<SpeechBubbleUI>();
        Driver.Run(1);
        Assert.Equal(1, bubble.messageText.Object.LocalScale.X);
        // After one second the line can't be closed yet. The text swells to between 1.05 and 1.2
        // and is back at 1 within 0.7 seconds.
        Driver.Tap(NewPlayer.Middle);
        Driver.Run(0.1f);
        Assert.InRange(bubble.messageText.Object.LocalScale.X, 1.05f, 1.2f);
        Driver.Run(0.6f);
        Assert.Equal((true, 1), (bubble.IsOpen, bubble.messageText.Object.LocalScale.X));
        Driver.Tap(NewPlayer.Middle);
        Assert.Equal("UI_BingoSlotHover", Driver.NewestSound);
        Driver.Run(0.1f);
        Assert.False(bubble.IsOpen);
    }

    /// <summary>He taps twice to end it, and the second tap slides.</summary>
    [Theory]
    [InlineData(0.05f, false)]
    [InlineData(0.5f, true)]
    public void A_swipe_that_comes_with_the_end_of_a_line_steers_nobody(float pause, bool isStep)
    {
        SwipeInputSettings.Enabled = true;
        BeginLesson(TutorialStepType.Bless);
        NewPlayer.Listen(Driver, TutorialStepType.Bless);
        Driver.Run(pause);
        // The cell is taken after the pause, so just the swipe can make the difference.
        Grid? cell = Play.ActivePlayer.ThisGrid;
        Driver.Drag(NewPlayer.Middle, NewPlayer.Middle + new System.Numerics.Vector2(0, 300), 0.08f);
        Driver.Run(0.5f);
        Assert.Equal(isStep, Play.ActivePlayer.ThisGrid != cell);
    }

    /// <summary>Otherwise the game would stand still for as long as he presses.</summary>
    [Fact]
    public void Words_give_way_to_a_player_who_does_not_stop_pressing()
    {
        BeginLesson(TutorialStepType.Bless);
        for (int press = 0; press < 8; press++)
        {
            // Checked before each press, so the lesson still stands after seven. With twelve it
            // must be over; at which press between is left open.
            Assert.Equal(TutorialStepType.Bless, Lessons.CurrentStep);
            Press();
        }
        for (int press = 0; press < 4; press++)
            Press();
        Assert.Equal(TutorialStepType.None, Lessons.CurrentStep);

        void Press()
        {
            Driver.Press(Key.W);
            Driver.Run(0.3f);
        }
    }

    [Theory]
    [InlineData(TutorialStepType.SkillActive, true)]
    [InlineData(TutorialStepType.AfterFloorClear, false)]
    public void Words_about_something_above_the_hero_hang_below_him(TutorialStepType step, bool isBelow)
    {
        BeginLesson(step, 0.5f);
        float words = Driver.Find<SpeechBubbleUI>().bubbleRoot.AreaOnCanvas.Middle.Y;
        // Canvas heights grow upwards, so a smaller Y is lower.
        Assert.Equal(isBelow, words < Driver.Find<Camera>().ToCanvas(Hero.Position).Y);
    }

    /// <summary>At the lower edge of the room there is no place below him.</summary>
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1024, 768)]
    [InlineData(1280, 720)]
    public void No_words_are_cut_off_by_the_window(int width, int height)
    {
        Area window = Driver.Game.Screens.Window = new CanvasFit(width, height).Window;
        Grid lowest = Play.ActivePlayer.ThisGrid;
        // Goes down cell by cell until there is no cell or the next one can't be walked on.
        while (
            GridRepository.Instance.GetUnderGrid(lowest, 1) is { } under
            && under.CheckTileState(MovementType.Ground).Result == TileCheckResult.Passable
        )
            lowest = under;
        if (lowest != Play.ActivePlayer.ThisGrid)
            Assert.True(Play.ActivePlayer.PerformTeleportAction(lowest));
        Driver.Run(2.5f);
        BeginLesson(TutorialStepType.Floor5Arrival, 0.7f);
        Area words = Driver.Find<SpeechBubbleUI>().bubbleRoot.AreaOnCanvas;
        // If its least and its most corner are inside, the whole rectangle is.
        Assert.True(window.Contains(words.Least) && window.Contains(words.Most), $"{words} reaches out of {window}");
    }

    /// <summary>Or the game would wait for a tap, and nobody would know.</summary>
    [Fact]
    public void A_line_without_its_speaker_is_shown_as_a_message()
    {
        TutorialStepData step = new() { messages = [Driver.Content.Get<TextRecord>("lesson.camp")] };
        // The null is the missing speaker. The routine must still run afterwards, or the lesson
        // would go on with the message unread.
        Routine said = Lessons.Run(Lessons.Words.Co_ShowAndWait(step, 0, null));
        Driver.Run(0.5f);
        Assert.True(Driver.Find<PopupCanvasManager>().systemMessageUI.IsShowing);
        Assert.False(said.HasEnded);
    }
}
