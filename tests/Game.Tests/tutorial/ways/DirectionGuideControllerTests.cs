/*
 * Plays rooms of a run up to the won fight and checks what then leads the hero on: arrows to lift
 * and altar, the goal's words, and the message at the lift about an altar left unused. The
 * constructor waits for the room and marks the run as in progress, and each test sets the save
 * data it needs before the room is cleared. WinBesideAltar, GoToAltar and GoToLift are meant to be
 * called in this order, since the guidance begins with the victory and changes with the hero's
 * place.
 */
using Engine;
using Xunit;

/// <summary>When a run shows the way, and when it doesn't.</summary>
public sealed class DirectionGuideControllerTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("stage");

    public DirectionGuideControllerTests()
    {
        _driver.WaitForRoom();
        // Without a run in progress no arrow comes, as one case of Elsewhere_no_arrow_comes shows.
        Save.ActiveRun.runInProgress = true;
    }

    static GameManager Run => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static RoomController Room => Run.CurrentRoom;
    static ExitDirectionGuide Arrows => Run.ActivePlayer.exitDirectionGuide;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Arrows_come_when_a_fight_is_won_and_go_with_its_room()
    {
        Portal way = Room.portals.Find(static way => way.Type == PortalType.ToNextFloor);
        // A room may come without an altar, so one is put there if need be. It has to hang below
        // the room's object, or it wouldn't count as the room's own.
        BlessingAltarController altar = Room.Object.GetInChildren<BlessingAltarController>(alsoInactive: true)
            ?? _driver.Put<BlessingAltarController>("first-altar", 3, 3);
        if (!altar.Object.IsIn(Room.Object))
            altar.Object.SetParent(Room.Object);
        // A room without combat, or an arrow that is there already, would make the checks after
        // the victory worthless.
        Assert.Equal((true, false), (Room.IsCombatRoomType, Arrows.IsActive));
        _driver.ClearRoom();
        Assert.Equal(
            (way.Object, "ui/pointer-blue"),
            (Arrows.elevatorPointer.Target, Arrows.elevatorPointer.arrow.picture?.Name)
        );
        Assert.Equal(
            (altar.Object, "ui/pointer"),
            (Arrows.blessingPointer.Target, Arrows.blessingPointer.arrow.picture?.Name)
        );
        Run.MoveToNextFloor();
        _driver.StepUntil(() => !Run.onTransition, 10);
        Assert.False(Arrows.IsActive);
    }

    /// <summary>In the first runs words say it, too, until the hero has left the altar behind.</summary>
    [Theory]
    [InlineData(1, true)]
    [InlineData(4, false)]
    public void An_altar_with_a_blessing_is_the_next_goal_of_newcomers(int run, bool isGoal)
    {
        // The count must be set before the victory, which is when the goal is chosen.
        Save.Local.normalRunCount = run;
        WinBesideAltar();
        string goal = Game.Of<Texts>().Get("Tutorial_2_Dialogue_2");
        // Both sides are compared as truth values: in run 1 the goal has to be this text, in run 4
        // it has to be anything else.
        Assert.Equal(isGoal, Shown() == goal);
        GoToAltar();
        // Under the altar a newcomer reads another text than on the way to it.
        Assert.Equal(isGoal, Shown() == Game.Of<Texts>().Get("Tutorial_AlterCheck_Dialogue_3"));
        // The lift says it to everybody who wants to leave, and not to whoever passes by.
        GoToLift();
        // Arriving at the lift isn't enough; only the key that would use it brings the message, in
        // run 1 as in run 4.
        Assert.False(IsToldOfAltar);
        _driver.Press(Key.W);
        Assert.True(IsToldOfAltar);
        Run.MoveToNextFloor();
        _driver.StepUntil(() => !Run.onTransition, 10);
        Assert.NotEqual(goal, Shown());
    }

    /// <summary>The player has seen the blessing's name, so he may believe that he has it.</summary>
    [Fact]
    public void Whoever_has_touched_an_altar_in_vain_is_told_at_the_lift_in_each_run()
    {
        // Run 4 gets no words about altars by itself, so the touch is the only thing under test.
        Save.Local.normalRunCount = 4;
        WinBesideAltar();
        GoToAltar();
        _driver.Run(0.5f);
        _driver.Press(Key.W);
        // The altar must still be unused although it was touched, or the lift would have nothing
        // to tell.
        Assert.True(BlessingAltarController.FindUnused(Room).WasTouchedInVain);
        GoToLift();
        _driver.Press(Key.W);
        Assert.True(IsToldOfAltar);
    }

    [Fact]
    public void Whoever_knows_altars_is_only_told_that_one_is_left()
    {
        Save.Local.normalRunCount = 2;
        // The three known blessings make the difference: under the altar the hero now reads
        // Tutorial_2_Dialogue_4 instead of the newcomer's Tutorial_AlterCheck_Dialogue_3.
        Save.Server.discoveredBlessingItemIds.AddRange([1, 2, 3]);
        WinBesideAltar();
        GoToAltar();
        Assert.Equal(Game.Of<Texts>().Get("Tutorial_2_Dialogue_4"), Shown());
    }

    /// <summary>No arrow leads out of a stage, and the camp has goals of its own.</summary>
    [Theory]
    [InlineData(PortalType.ToNextStage, true, StageType.Prison)]
    [InlineData(PortalType.ToNextFloor, false, StageType.Prison)]
    [InlineData(PortalType.ToNextFloor, true, StageType.Camp)]
    public void Elsewhere_no_arrow_comes(PortalType leads, bool isInRun, StageType stage)
    {
        // Each case spoils just one of three conditions: a portal to the next floor, a run in
        // progress, a stage other than the camp. All portals are changed, so none is left that
        // could draw the arrow.
        foreach (Portal way in Room.portals)
            way.PortalInitialize(leads);
        Save.ActiveRun.runInProgress = isInRun;
        Save.Progress.currentStage = stage;
        _driver.ClearRoom();
        Assert.Null(Arrows.elevatorPointer.Target);
    }

    /// <summary>
    /// Compares the words of the last system message, not whether it is still visible.
    /// </summary>
    bool IsToldOfAltar =>
        _driver.Find<PopupCanvasManager>().systemMessageUI.messageText.Value == Game.Of<Texts>().Get("UI_Altar_Left");

    /// <summary>
    /// Null when the line has no description, which equals none of the expected texts.
    /// </summary>
    string? Shown() => _driver.Find<GoalLine>().lessonDisplay.description?.Value;

    void WinBesideAltar()
    {
        // Puts an altar only where the room has no unused one, so FindUnused finds one afterwards
        // in either case.
        if (BlessingAltarController.FindUnused(Room) is null)
            _driver.Put<BlessingAltarController>("first-altar", 3, 3).Object.SetParent(Room.Object);
        _driver.ClearRoom();
    }

    void GoToAltar()
    {
        Grid altar = BlessingAltarController.FindUnused(Room).GuideGrid;
        // The teleport can be refused, so it is tried anew in each step until it succeeds, for
        // three seconds at most.
        _driver.StepUntil(() => Run.ActivePlayer.PerformTeleportAction(GridRepository.Instance.GetUnderGrid(altar)), 3);
        _driver.Run(0.1f);
    }

    void GoToLift()
    {
        Grid lift = Room.portals.Find(static way => way.Type == PortalType.ToNextFloor).ThisGrid;
        _driver.StepUntil(() => Run.ActivePlayer.PerformTeleportAction(GridRepository.Instance.GetUnderGrid(lift)), 3);
        _driver.Run(2);
    }
}
