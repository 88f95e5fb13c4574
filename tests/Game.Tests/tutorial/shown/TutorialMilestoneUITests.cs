/*
 * Checks where the tutorial's goal stands on the canvas, and that it covers neither the speech
 * bubble, the pad, the hero nor the numbers of the HUD. The tests bring a goal up by a lesson or
 * through PopupCanvasManager, let time run until it has come in, and then compare areas on the
 * canvas. The tests for wide windows share ShowGoalInWideWindow, which must run before any area is
 * read.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class TutorialMilestoneUITests : OnFirstFloor
{
    /// <summary>Where the room is seen in each window.</summary>
    static readonly Area _room = new(Vector2.Zero, new(CanvasFit.Width, CanvasFit.Height));

    /// <summary>
    /// The hero's point on the canvas is moved by (-60, -20) and widened to 120 x 140. A hero at
    /// (500, 300) so covers x from 440 to 560 and y from 280 to 420. It is computed anew at each
    /// call, so it follows hero and camera.
    /// </summary>
    Area HeroOnCanvas => new(Driver.Game.Drawing.Camera.ToCanvas(Hero.Position) - new Vector2(60, 20), new(120, 140));

    /// <summary>The hero speaks while his next goal drops in.</summary>
    [Fact]
    public void No_goal_hides_what_is_said_near_the_upper_edge()
    {
        // Single also demands that the room has exactly one portal; a second one would make the
        // test throw.
        Grid lift = Play.CurrentRoom.portals.Single().ThisGrid;
        // The hero must stand near the lift before the lesson begins, as only there could his
        // bubble and the goal meet.
        Assert.True(Play.ActivePlayer.PerformTeleportAction(GridRepository.Instance.GetUnderGrid(lift, 2)));
        Driver.Run(2.5f);
        BeginLesson(TutorialStepType.AfterFloorClear, 0.7f);
        Assert.False(
            Driver
                .Find<SpeechBubbleUI>()
                .bubbleRoot.AreaOnCanvas.Touches(Driver.Find<TutorialMilestoneUI>().baseRect.AreaOnCanvas)
        );
    }

    [Fact]
    public void In_a_tall_window_a_goal_hides_neither_the_pad_nor_who_stands_at_the_way_out()
    {
        Driver.Tap(NewPlayer.Middle);
        TutorialMilestoneUI goal = Driver.Find<PopupCanvasManager>().tutorialMilestoneUI;
        Driver.Find<PopupCanvasManager>().ShowTutorialMilestone(TutorialMilestoneType.InteractAltar);
        Driver.Run(0.5f);
        Assert.False(goal.baseRect.AreaOnCanvas.Touches(Driver.Find<PadOnDemand>().keys.AreaOnCanvas));
        Grid lift = Play.CurrentRoom.portals.Single().ThisGrid;
        // Here the hero stands nearer to the lift than in the test of the bubble, and the goal is
        // the one that sends him there.
        Assert.True(Play.ActivePlayer.PerformTeleportAction(GridRepository.Instance.GetUnderGrid(lift)));
        Driver.Find<PopupCanvasManager>().ShowTutorialMilestone(TutorialMilestoneType.GoToNextFloor);
        Driver.Run(2);
        Assert.False(goal.baseRect.AreaOnCanvas.Touches(HeroOnCanvas));
    }

    [Fact]
    public void A_goal_after_that_of_an_altar_stands_at_its_own_place()
    {
        Driver.Tap(NewPlayer.Middle);
        PopupCanvasManager popups = Driver.Find<PopupCanvasManager>();
        popups.ShowTutorialMilestone(TutorialMilestoneType.InteractAltar);
        Driver.Run(0.5f);
        // Without this check the last one would also pass for a goal that had never left its
        // place.
        Assert.True(popups.tutorialMilestoneUI.IsBesideItsPlace);
        // This goal is named by its text and not by a TutorialMilestoneType, so the return to the
        // usual place must work for such goals, too.
        popups.ShowTutorialMilestone("lesson.hold");
        Driver.Run(0.5f);
        Assert.False(popups.tutorialMilestoneUI.IsBesideItsPlace);
    }

    /// <summary>The goal may come before the cards or after them.</summary>
    [Fact]
    public void A_goal_is_notTold_over_karma_cards()
    {
        PopupCanvasManager popups = Driver.Find<PopupCanvasManager>();
        popups.OpenKarmaSelectPopup(null, [KarmaManager.CreateSkipKarmaChoice()], null, null);
        Driver.Run(1);
        // Only one order is played here: cards first, then the goal. The goal has to stay
        // inactive, not just lie below the cards.
        popups.ShowTutorialMilestone(TutorialMilestoneType.GoToAlter);
        Driver.Run(0.1f);
        Assert.False(popups.tutorialMilestoneUI.IsActive);
    }

    [Fact]
    public void In_a_wide_window_the_goal_and_the_way_past_the_lessons_hide_neither_room_nor_numbers()
    {
        ShowGoalInWideWindow();
        BattlePanelController panel = Driver.Find<FixedCanvasManager>().panels.battlePanelRoot;
        // The goal and its line have to stay the first two, because they are compared by index at
        // the end.
        Component[] lessons =
        [
            Driver.Find<TutorialMilestoneUI>().baseRect,
            Driver.Find<GoalLine>().lessonDisplay,
            Driver.Find<TutorialSkipFloatingUI>(),
        ];
        Component[] numbers =
        [
            panel.hpGroup,
            panel.currencyGroup,
            panel.miscGroup,
            panel.menuGroup,
            panel.mobileStatusInfoPopupP1,
            panel.blessInventoryGroup,
            Driver.Find<BlessEffectVisualizer>(),
        ];
        // Each of the three must keep clear of the room and of all seven displays. As the room
        // fills the canvas at its normal size, only the space that a wide window adds beside it is
        // left for them.
        Assert.All(lessons, one =>
            Assert.False(AreaOf(one).Touches(_room) || numbers.Any(number => AreaOf(one).Touches(AreaOf(number))))
        );
        // The large goal lies over its line.
        Assert.Equal(AreaOf(lessons[0]), AreaOf(lessons[1]));
    }

    [Fact]
    public void In_a_wide_window_the_goal_stays_in_its_place_unless_the_hero_walks_behind_it()
    {
        ShowGoalInWideWindow();
        Box goal = Driver.Find<TutorialMilestoneUI>().baseRect;
        Area place = goal.AreaOnCanvas;
        // The camera looks four cells past the hero, who is then not behind the goal, so its area
        // must stay exactly the same.
        CameraController.Instance.MoveToWorldPosition(Hero.Position + new Vector2(0, 4), 0);
        Driver.Run(1);
        Assert.Equal(place, goal.AreaOnCanvas);
        // As at the left edge of a wide room.
        Camera camera = Driver.Game.Drawing.Camera;
        // Moves the camera so that the hero appears in the middle of the goal's old place. If that
        // lies 680 units left of the room's middle and a cell has 80 units, the camera goes 680 /
        // 80 = 8.5 cells to the right of the hero.
        CameraController.Instance.MoveToWorldPosition(
            Hero.Position + (_room.Middle - place.Middle) / camera.UnitsPerCell,
            0
        );
        Driver.Run(1);
        // Makes sure that the hero really is behind the old place; otherwise the next check would
        // prove nothing.
        Assert.True(place.Contains(camera.ToCanvas(Hero.Position)));
        Assert.False(goal.AreaOnCanvas.Touches(HeroOnCanvas));
    }

    void ShowGoalInWideWindow()
    {
        // The window changes before the goal is shown, so the goal comes in with the wide layout
        // already in force.
        Driver.Game.Screens.Window = new CanvasFit(1280, 720).Window;
        Driver.Find<PopupCanvasManager>().ShowTutorialMilestone(TutorialMilestoneType.InteractAltar);
        Driver.Run(1);
    }

    static Area AreaOf(Component part) => part.Object.Get<Box>().AreaOnCanvas;
}
