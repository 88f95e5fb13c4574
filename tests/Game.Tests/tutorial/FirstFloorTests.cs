/*
 * Plays the tutorial's first floor with simulated keys, touch and mouse, and checks lesson steps,
 * the hero's cell and health, and the clock. Each test chooses a hero through NewPlayer, waits for
 * a speech bubble and then acts. The theories store their Hand in `_hand` first, since Press reads
 * it to decide how a direction is given. The long theory chains BreakWall, Dodge, StrikeFriend,
 * Charge, TakeLift and WalkOtherFloors; each of them starts from the cell and the lesson in which
 * the one before ended, so their order can't be changed.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>The first minutes of a new player, with his presses.</summary>
public sealed class FirstFloorTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game", teaches: true);
    /// <summary>
    /// Press and Charge read this, so a test sets it before it calls the helpers. The two facts
    /// leave it alone and use `_driver` directly.
    /// </summary>
    Hand _hand;

    /// <summary>
    /// These properties search again at each use, so Hero and Cell still give the present state
    /// after a change of floor.
    /// </summary>
    GameManager Play => _driver.Find<GameManager>();
    SaveLoadDataManager Save => _driver.Find<SaveLoadDataManager>();
    TutorialManager Lessons => _driver.Find<TutorialManager>();
    TransitionCanvasManager Covers => _driver.Find<TransitionCanvasManager>();
    FixedCanvasManager Hud => _driver.Find<FixedCanvasManager>();
    WorldSpaceCanvasRoot Bubbles => _driver.Find<WorldSpaceCanvasRoot>();
    Player Hero => Play.ActivePlayer;
    Vector2Int Cell => Hero.ThisGrid.pos;

    public void Dispose() => _driver.Dispose();

    /// <summary>The lesson allows only the way up, and his way there begins with that.</summary>
    [Fact]
    public void Clicks_aslant_behind_the_first_wall_break_it()
    {
        NewPlayer.ChooseHero(_driver, PlayerType.Warrior);
        _driver.StepUntil(() => Bubbles.HasActiveSpeechBubble, 8);
        _driver.Run(0.5f);
        for (int steps = 0; steps < 3; steps++)
        {
            _driver.Press(Key.W, 0.08f);
            _driver.Run(0.3f);
        }
        _driver.Run(1);
        // The place is worked out anew in each round, three cells left and two up from where the
        // hero stands by then. The click therefore stays aslant even if the last one moved him.
        for (int clicks = 0; clicks < 4; clicks++)
        {
            Vector2 place = _driver.Game.Drawing.Camera.ToCanvas(Hero.Object.Position + new Vector2(-3, 2));
            _driver.Tap(place, finger: InputEvent.Mouse);
            _driver.Run(2);
        }
        Assert.True(Lessons.IsStepCompleted(TutorialStepType.AfterBreakObstacle));
    }

    [Theory]
    [InlineData(PlayerType.Warrior, Hand.Keys)]
    [InlineData(PlayerType.Mage, Hand.Keys)]
    [InlineData(PlayerType.Warrior, Hand.Finger)]
    [InlineData(PlayerType.Warrior, Hand.Mouse)]
    public void Whoever_does_what_he_is_told_is_at_the_lift_within_a_minute(PlayerType chosen, Hand hand)
    {
        _hand = hand;
        NewPlayer.ChooseHero(_driver, chosen);
        Assert.Equal((chosen, StageType.Tutorial), (Hero.playerType, Save.CurrentStage));
        // Measured from here, so choosing a hero doesn't count towards the minute.
        double began = _driver.Game.Clock.RealTime;
        _driver.StepUntil(() => Bubbles.HasActiveSpeechBubble, 8);
        Assert.False(Covers.IsCovered);
        _driver.Run(0.3f);
        // The pad must not lie under the bubble, or one would hide the other. This is checked for
        // all three hands, though a mouse player isn't shown the pad.
        Area pad = _driver.Find<PadOnDemand>().keys.AreaOnCanvas;
        Assert.False(_driver.Find<SpeechBubbleUI>().bubbleRoot.AreaOnCanvas.Touches(pad));
        BreakWall();
        Dodge();
        StrikeFriend();
        Charge();
        // RealTime is used because Dodge waits through a stretch in which the clock's scale is 0.
        // The lift and the other floors come after this check and have no share in the minute.
        Assert.InRange(_driver.Game.Clock.RealTime - began, 0, 60);
        TakeLift();
        WalkOtherFloors();
    }

    /// <summary>He hasn't read yet which way is meant. Then the foe strikes as quickly as others do.</summary>
    [Theory]
    [InlineData(Hand.Keys, 0.25f)]
    [InlineData(Hand.Keys, 0.42f)]
    [InlineData(Hand.Mouse, 1)]
    public void Whoever_sees_red_and_leaves_it_by_another_way_has_dodged(Hand hand, float afterSeconds)
    {
        _hand = hand;
        NewPlayer.ChooseHero(_driver, PlayerType.Warrior);
        _driver.StepUntil(() => Bubbles.HasActiveSpeechBubble, 8);
        _driver.Run(0.3f);
        BreakWall();
        Go(Key.W, 4);
        Go(Key.A, 2);
        // Taken before the press upward, which is meant for the foe and must not change his cell.
        Vector2Int before = Cell;
        Press(Key.W, 0.09f);
        _driver.StepUntil(() => Red.LiesOn(Hero.ThisGrid), 3);
        _driver.Run(afterSeconds);
        Press(Key.D, 0.09f);
        // If `before` is (2, 5), he has to reach (3, 5): one to the right in the same row. A hero
        // whom the press of W had moved up would end on (3, 6) and fail here.
        _driver.StepUntil(() => Cell == before + new Vector2Int(1, 0), 0.5f);
        _driver.StepUntil(() => Lessons.IsStepCompleted(TutorialStepType.AfterDodge), 3);
        // A scale of 1 and full health show that the lesson ended without holding the clock and
        // without a hit.
        Assert.Equal((1f, Hero.MaxHp), (_driver.Game.Clock.Scale, (float)Hero.CurrentHp));
        // From here the second warning is measured, from the first red under him to the loss of
        // health. The time has to match the attack's own warningSeconds: were that 1, anything
        // from 0.95 to 1.1 seconds would pass.
        _driver.StepUntil(() => Red.LiesOn(Hero.ThisGrid), 6);
        double red = _driver.Game.Clock.Time;
        _driver.StepUntil(() => Hero.CurrentHp < Hero.MaxHp, 3);
        float warned = _driver.Content.Get<AttackData>("front-blow").warningSeconds;
        Assert.InRange(_driver.Game.Clock.Time - red, warned - 0.05, warned + 0.1);
    }

    /// <summary>Some lessons speak of a thing only when the hero arrives there.</summary>
    [Fact]
    public void One_click_on_what_a_lesson_points_at_leads_there_and_uses_it()
    {
        NewPlayer.ChooseHero(_driver, PlayerType.Warrior);
        _driver.StepUntil(() => Bubbles.HasActiveSpeechBubble, 8);
        _driver.Run(0.5f);
        ClickUp(4);
        _driver.StepUntil(() => Lessons.IsStepCompleted(TutorialStepType.AfterBreakObstacle), 4);

        // Goes on without the walk to the lift, as only the lessons of the next floor matter now.
        Play.MoveToNextFloor();
        // The pattern doesn't match while Play or its CurrentRoom is null, so the wait lasts until
        // the new room is there.
        _driver.StepUntil(() => Play is { onTransition: false, CurrentRoom.roomData.floor: 1 }, 10);
        _driver.StepUntil(() => Lessons.IsStepCompleted(TutorialStepType.WakeUp2), 8);
        _driver.Run(0.5f);
        ClickUp(4);
        _driver.StepUntil(() => Lessons.CurrentStep == TutorialStepType.Bless, 6);

        // Presses for 0.05 seconds on the place that many cells above the hero. It is converted to
        // the canvas once, so touch and lift hit the same point even if he has set off.
        void ClickUp(int cells)
        {
            Vector2 place = _driver.Game.Drawing.Camera.ToCanvas(Hero.Object.Position + new Vector2(0, cells));
            _driver.Touch(InputEvent.Mouse, place);
            _driver.Run(0.05f);
            _driver.Lift(InputEvent.Mouse, place);
        }
    }

    void BreakWall()
    {
        // The player walks and strikes while the lesson still tells him to.
        Go(Key.W, 3);
        _driver.StepUntil(() => Lessons.IsStepCompleted(TutorialStepType.BreakObstacle), 2);
        Go(Key.W, 1);
        NewPlayer.Hear(_driver, TutorialStepType.AfterBreakObstacle);
    }

    /// <summary>
    /// Needs the hero where BreakWall left him. `before` is his cell after four presses up and two
    /// left, next to the foe that the last W is aimed at.
    /// </summary>
    void Dodge()
    {
        Go(Key.W, 4);
        Go(Key.A, 2);
        Vector2Int before = Cell;
        Go(Key.W, 1);
        // Both are needed: the lesson has stopped the clock, and its bubble tells what to do.
        _driver.StepUntil(() => _driver.Game.Clock.Scale == 0 && Bubbles.HasActiveSpeechBubble, 8);
        if (Hero.playerType == PlayerType.Warrior)
        {
            // Two seconds of waiting must neither start the clock nor cost health. Only the
            // warrior's runs spend time on this.
            _driver.Run(2);
            Assert.Equal((0f, Hero.MaxHp), (_driver.Game.Clock.Scale, (float)Hero.CurrentHp));
            // The one key that saves the hero is shown, and no other moves him.
            Assert.False(Bubbles.CurrentSpeechBubble.clickReadyIndicator.IsActive);
            // D is a wrong key here. The check of the cell below would fail if it had moved him:
            // from (2, 5) only S may count, which gives (2, 4).
            Go(Key.D, 1);
        }
        Go(Key.S, 1);
        Assert.Equal(before + new Vector2Int(0, -1), Cell);
        // The hero says his line while he fights on.
        _driver.StepUntil(
            () => Lessons.IsStepCompleted(TutorialStepType.AfterDodge) && Bubbles.HasActiveSpeechBubble,
            3
        );
        // The bubble is up, yet no sequence is running, so these words don't hold up the play.
        Assert.False(Lessons.IsRunningSequence);
        Assert.Equal((1f, Hero.MaxHp), (_driver.Game.Clock.Scale, (float)Hero.CurrentHp));
    }

    void StrikeFriend()
    {
        Fight(TutorialStepType.AfterEnemyKill);
        NewPlayer.Hear(_driver, TutorialStepType.AfterEnemyKill);
        // Single throws unless exactly one foe is still alive, so the fight before must have ended
        // the others and spared this one.
        Enemy friend = Play.CurrentRoom.SpawnedEnemies.Single(static foe => !foe.IsDie);
        Assert.Same(friend.Object, Hero.exitDirectionGuide.elevatorPointer.Target);
        Fight(TutorialStepType.SkillActive);
        // A hero who walks on meanwhile stays far enough away for the lesson.
        Go(Key.W, 3);
        NewPlayer.Hear(_driver, TutorialStepType.SkillActive);
        // The three presses of W must not bring him nearer than three cells: with the hero on (4,
        // 6) the friend stands on (4, 9).
        Assert.Equal(new Vector2Int(0, 3), friend.ThisGrid.pos - Cell);
        // The lesson's routine still waits for the long press, but no sequence blocks the hero, so
        // he is free to try.
        Assert.Equal((false, true), (Lessons.IsRunningSequence, Lessons.HasRoutine));
        // A tenth of a second is too short for the skill. The routine has to go on, and the goal's
        // text changes to ask for a longer press.
        Press(Key.W, 0.1f);
        _driver.Run(1.2f);
        Assert.True(Lessons.HasRoutine);
        Assert.Equal(Game.Of<Texts>().Get("lesson.longer"), _driver.Find<TutorialMilestoneUI>().messageText.Value);
    }

    void Charge()
    {
        // Press would put the mouse one cell above the hero, so holding it on the hero himself is
        // done here without it.
        if (_hand == Hand.Mouse)
        {
            // Many hold it on their own hero, wherever he looks.
            Hero.Direction = Direction.Left;
            _driver.Tap(_driver.Game.Drawing.Camera.ToCanvas(Hero.Object.Position), 1, InputEvent.Mouse);
        }
        else
            Press(Key.W, 1);
        _driver.StepUntil(() => Hero.CurrentState == CharacterState.Attacking, 1);
        _driver.Run(0.05f);
        // The skill flies.
        Assert.Equal(
            (false, ""),
            (
                _driver.Find<PopupCanvasManager>().tutorialMilestoneUI.IsActive,
                _driver.Find<GoalLine>().lessonDisplay.description?.Value
            )
        );
        NewPlayer.Hear(_driver, TutorialStepType.AfterFloorClear);
        // One click leads him on while he still speaks.
        Assert.True(Lessons.HasRoutine);
        // Two cells above him. This click is made with the mouse whichever hand the run uses.
        Grid next = _driver[Cell.x, Cell.y + 2];
        Vector2 place = _driver.Game.Drawing.Camera.ToCanvas(new(next.x, next.y));
        _driver.Touch(InputEvent.Mouse, place);
        _driver.Lift(InputEvent.Mouse, place);
        _driver.StepUntil(() => Hero.ThisGrid == next, 2);
        _driver.StepUntil(() => !Bubbles.HasActiveSpeechBubble, 3);
    }

    void TakeLift()
    {
        _driver.Run(1);
        Assert.Equal(
            (true, false, false),
            (Play.CurrentRoom.portals.Single().IsOpen, Lessons.HasRoutine, Save.Server.tutorialDone)
        );
        // Stops as soon as the transition begins. The check after it therefore wants tutorialDone
        // to be set by then, before the next floor has loaded.
        for (int step = 0; step < 8 && !Play.onTransition; step++)
            Go(Key.W, 1);
        Assert.True(Save.Server.tutorialDone);
        _driver.StepUntil(() => Play is { onTransition: false, CurrentRoom.roomData.floor: 1 }, 10);
        Assert.Equal((1f, 1f), (Hud.canvasGroup.alpha, _driver.Game.Clock.Scale));
    }

    void WalkOtherFloors()
    {
        // Who quits now begins in the camp. The other floors are only walked, and the last lift leads there, too.
        for (int floor = 1; floor < 6; floor++)
        {
            Play.MoveToNextFloor();
            _driver.StepUntil(() => !Play.onTransition, 10);
        }
        Assert.Equal(
            (GameManager.GameState.Camp, false, 1f),
            (Play.CurrentState, Lessons.IsTutorialActive, Hud.canvasGroup.alpha)
        );
    }

    /// <summary>
    /// The strike is part of the condition: as long as the step isn't reached, each check presses W
    /// once more. The step is looked at before the press, and a completed one counts too, since it
    /// may begin and end during a single press.
    /// </summary>
    void Fight(TutorialStepType until) =>
        _driver.StepUntil(
            () =>
            {
                if (Lessons.CurrentStep == until || Lessons.IsStepCompleted(until))
                    return true;
                Press(Key.W, 0.05f);
                return false;
            },
            15
        );

    /// <summary>
    /// A press takes 0.05 seconds and the rest after it 0.4, so four steps take about 1.8. It
    /// doesn't check that he moved, so a blocked step or a strike counts like any other.
    /// </summary>
    void Go(Key key, int steps)
    {
        for (; steps > 0; steps--)
        {
            Press(key, 0.05f);
            _driver.Run(0.4f);
        }
    }

    /// <summary>
    /// Turns a key into what `_hand` would do: the key itself, a mouse press on the neighbouring
    /// cell, or a touch on the pad. W, S and A are named, and any other key means right.
    /// </summary>
    void Press(Key key, float seconds)
    {
        if (_hand == Hand.Keys)
        {
            _driver.Press(key, seconds);
            return;
        }
        Direction way = key switch
        {
            Key.W => Direction.Up,
            Key.S => Direction.Down,
            Key.A => Direction.Left,
            _ => Direction.Right,
        };
        PadKey pad = _driver.Find<VirtualController>().KeyOf(way);
        if (_hand == Hand.Mouse)
        {
            Vector3 next = BlessingCardinalDirection.DirectionToVector3(way);
            Vector2 place = _driver.Game.Drawing.Camera.ToCanvas(Hero.Object.Position + new Vector2(next.X, next.Y));
            _driver.Touch(InputEvent.Mouse, place);
            _driver.Run(seconds);
            _driver.Lift(InputEvent.Mouse, place);
            // One more step lets the game take in the lift before the pad is checked.
            _driver.Step();
            // A player with a mouse never sees the pad.
            Assert.False(pad.IsActive);
            return;
        }
        // The pad comes with the first touch.
        if (!pad.IsActive)
            _driver.Tap(new(300, 1200));
        _driver.Tap(_driver.PlaceOf(pad), seconds);
    }
}
