/*
 * Starts lessons on the first floor and checks which steps run, count as completed, call back and
 * are told to analytics. The base class has already played the story and the WakeUp step, so
 * WakeUp leads the told events. BeginLesson insists that a step starts; tests that need a callback
 * or a refusal call StartTutorialSequence themselves. Bless runs until its words are dismissed,
 * while AfterFloorClear completes with its words still standing, which is why some tests use Read
 * and others Hear.
 */
using System.Collections;
using System.Reflection;
using Engine;
using OutGame.Analytics;
using Xunit;

/// <summary>How lessons begin and end.</summary>
public sealed class LessonTests : OnFirstFloor
{
    [Fact]
    public void A_lesson_that_is_begun_twice_goes_on_and_ends_once()
    {
        // The callbacks add 1 and 10, so the sum tells which of them ran: 1 is the first alone, 10
        // the second alone, 11 both.
        int ended = 0;
        Assert.True(Lessons.StartTutorialSequence(TutorialStepType.Bless, Hero, onComplete: () => ended++));
        Driver.Run(0.1f);
        Assert.True(Driver.Find<WorldSpaceCanvasRoot>().HasActiveSpeechBubble);
        // True also for a step that is already running, but the new callback is dropped: the first
        // caller's stays.
        Assert.True(Lessons.StartTutorialSequence(TutorialStepType.Bless, Hero, onComplete: () => ended += 10));
        // The hero hasn't dodged yet, and the other step is no longer taught.
        Assert.False(Lessons.StartTutorialSequence(TutorialStepType.AfterDodge, Hero));
        Assert.False(Lessons.StartTutorialSequence(TutorialStepType.ClearRoom_NotUse, Hero));
        NewPlayer.Read(Driver, TutorialStepType.Bless);
        Assert.Equal(
            (1, true, TutorialStepType.None),
            (ended, Lessons.IsStepCompleted(TutorialStepType.Bless), Lessons.CurrentStep)
        );
    }

    [Fact]
    public void A_lesson_whose_place_another_one_takes_has_not_been_learnt()
    {
        bool hasEnded = false;
        BeginLesson(TutorialStepType.Bless);
        NewPlayer.Read(Driver, TutorialStepType.Bless);
        Lessons.StartTutorialSequence(TutorialStepType.AfterPickaxe, Hero, onComplete: () => hasEnded = true);
        // Bless is completed by now and still begins again, so a completed step can be taught anew
        // when it is started directly.
        BeginLesson(TutorialStepType.Bless);
        NewPlayer.Read(Driver, TutorialStepType.Bless);
        Assert.False(hasEnded || Lessons.IsStepCompleted(TutorialStepType.AfterPickaxe));
        // The interruption is told before the lesson that caused it begins. The first two entries
        // come from the base class.
        Assert.Equal(
            [
                "WakeUp begin",
                "WakeUp completed",
                "Bless begin",
                "Bless completed",
                "AfterPickaxe begin",
                "AfterPickaxe interrupted",
                "Bless begin",
                "Bless completed",
            ],
            Told.Of(AnalyticsEvent.TutorialProgress).Select(one => $"{one["step_key"]} {one["step_status"]}")
        );
        Assert.Equal("1/28", Told.Of(AnalyticsEvent.TutorialProgress).First()["progress_label"]);
        // Told once, although four lessons have begun.
        Assert.Single(Told.Of(AnalyticsEvent.TutorialFullBegin));
    }

    /// <summary>
    /// The giant at their end strikes harder than all before him. Other notes wait for the first run.
    /// </summary>
    [Theory]
    [InlineData(1, "")]
    [InlineData(200, "icons/skull")]
    public void Lessons_explain_the_skull_of_a_heavy_blow_and_no_foe(float attack, string sign)
    {
        Driver.Run(3);
        Enemy foe = Driver.Put<Enemy>("skeleton", Play.ActivePlayer.ThisGrid.x, Play.ActivePlayer.ThisGrid.y + 2);
        // Only the attack differs between the cases: with 1 no note may be up a second later, with
        // 200 it must be up and hold the skull.
        foe.AttributeSystem.SetBaseStat(StatType.Attack, attack);
        Driver.Run(1);
        Text note = Driver.Find<BattlePanelController>().firstNote;
        Assert.Equal((sign.Length > 0, true), (note.IsActive, note.Value.Contains(sign, StringComparison.Ordinal)));
    }

    /// <summary>Its signal doesn't come again, and he would be locked in.</summary>
    [Fact]
    public void A_lesson_that_opens_a_gate_does_so_even_if_another_one_takes_its_place()
    {
        // BeginLesson plays on for 0 seconds here, so Bless takes over at once. AfterPickaxe stays
        // untaught when that happens to it; this step must count as completed.
        BeginLesson(TutorialStepType.AfterFloorClear);
        BeginLesson(TutorialStepType.Bless);
        Assert.Equal(
            (true, TutorialStepType.Bless),
            (Lessons.IsStepCompleted(TutorialStepType.AfterFloorClear), Lessons.CurrentStep)
        );
    }

    /// <summary>
    /// Everything that waits for the end of a lesson, as the board of blessings does, would wait for ever. Only one
    /// that opens a gate then counts as taught, or the player would be locked in.
    /// </summary>
    [Theory]
    [InlineData(true, null)]
    [InlineData(false, null)]
    [InlineData(true, RoomType.Tutorial1)]
    [InlineData(false, RoomType.Tutorial1)]
    public void A_lesson_that_fails_or_forgets_to_end_is_broken_off(bool fails, RoomType? opens)
    {
        const TutorialStepType Step = TutorialStepType.AfterFloorClear;
        // All tests read the same content, so only this game gets the lesson.
        var steps =
            (Dictionary<TutorialStepType, TutorialStepData>)
                typeof(TutorialManager)
                    .GetField("_steps", BindingFlags.Instance | BindingFlags.NonPublic)
                    .GetValue(Lessons);
        // The faulty lesson takes the step's own key, so it is started in the usual way. The
        // dictionary is found by its name: if the field is renamed, GetField gives null and the
        // test fails only when it runs.
        steps[Step] = new FaultyLesson(Step, fails)
        {
            messages = [Driver.Content.Get<TextRecord>("lesson.lift")],
            opensGateOf = opens,
        };
        BeginLesson(Step, 0.5f);
        // The lesson stops time and fades the HUD without undoing either, so both must be set back
        // to 1 from outside it. Whether it threw makes no difference; only `opens` does: Tutorial1
        // gives (false, true, 1, 1), null gives (false, false, 1, 1).
        Assert.Equal(
            (false, opens is not null, 1f, 1f),
            (Lessons.IsRunningSequence, Lessons.IsStepCompleted(Step), Driver.Game.Clock.Scale, HudAlpha)
        );
        Assert.Contains($"{Step}", Assert.Single(Driver.Log.Errors));
        Driver.Log.Errors.Clear();
    }

    /// <summary>Each altar teaches something else, and they begin with the first one again.</summary>
    [Fact]
    public void Lessons_that_begin_anew_count_their_blessings_anew()
    {
        // Without a blessing counted first, a count of 0 afterwards would prove nothing.
        Lessons.IncrementBlessingCount();
        Play.FirstLessons.Begin(Driver.Find<SaveLoadDataManager>());
        Assert.Equal(0, Lessons.BlessingInteractionCount);
    }

    [Fact]
    public void A_step_that_follows_another_at_its_end_keeps_its_own_callback()
    {
        var ended = new List<TutorialStepType>();
        // The next step begins inside the event that ends the last one. The manager must keep the
        // two callbacks apart, or Bless would be missing from the list or AfterFloorClear would
        // stand in it too early.
        Lessons.OnTutorialStepCompleted += step =>
        {
            // Without this check the end of AfterFloorClear would begin AfterFloorClear again.
            if (step == TutorialStepType.Bless)
                Begin(TutorialStepType.AfterFloorClear);
        };
        Begin(TutorialStepType.Bless);
        NewPlayer.Read(Driver, TutorialStepType.Bless);
        NewPlayer.Hear(Driver, TutorialStepType.AfterFloorClear);
        Assert.Equal([TutorialStepType.Bless, TutorialStepType.AfterFloorClear], ended);

        void Begin(TutorialStepType step) =>
            Lessons.StartTutorialSequence(step, Hero, onComplete: () => ended.Add(step));
    }

    [Fact]
    public void Whoever_holds_the_game_in_a_lesson_can_go_on()
    {
        BeginLesson(TutorialStepType.Bless, 0.5f);
        Driver.Press(Key.Escape);
        Driver.Run(0.5f);
        SettingsPopupUI settings = Popups.Get<SettingsPopupUI>();
        Assert.True(settings.IsOpen);
        Driver.Press(Key.Escape);
        Driver.StepUntil(() => !settings.IsOpen, 1);
        // Passes only if the lesson has outlived the settings: Read waits for its bubble and then
        // taps it away.
        NewPlayer.Read(Driver, TutorialStepType.Bless);
    }

    [Fact]
    public void Words_said_in_passing_are_still_there_after_a_pause()
    {
        WorldSpaceCanvasRoot bubbles = Driver.Find<WorldSpaceCanvasRoot>();
        BeginLesson(TutorialStepType.AfterFloorClear, 0.5f);
        Driver.Press(Key.Escape);
        // The words last between 1.5 and 3.5 seconds of play: they still stand after 0.5 + 1, and
        // are gone at most 2 later. Five seconds in the settings would use that up if the pause
        // counted.
        Driver.Run(5);
        Driver.Press(Key.Escape);
        Driver.Run(1);
        Assert.True(bubbles.HasActiveSpeechBubble);
        Driver.StepUntil(() => !bubbles.HasActiveSpeechBubble, 2);
    }

    /// <summary>By the key that ends the words, too: nobody means to take back where he has sent the hero.</summary>
    [Fact]
    public void Once_the_words_are_read_by_a_key_the_hero_goes_on_to_where_he_was_sent()
    {
        Player hero = Play.ActivePlayer;
        Grid goal = GridRepository.Instance.GetGridAt(hero.ThisGrid.pos + new Vector2Int(0, 3));
        hero.thisController.Use(goal);
        Driver.Run(0.1f);
        // Makes sure that the lesson interrupts a walk that is really under way.
        Assert.True(hero.thisController.IsOnErrand);
        // The words can't be dismissed before the lock has run out, so the key comes just after
        // it.
        BeginLesson(TutorialStepType.Bless, LessonWords.FirstClickLockSeconds + 0.1f);
        Driver.Press(Key.A);
        Driver.StepUntil(() => !Lessons.IsRunningSequence, 1);
        Driver.Run(2);
        Assert.Equal(goal.pos, hero.ThisGrid.pos);
    }

    /// <summary>
    /// The hero would walk away from what he is told about. Only words that ask for nothing leave him his step.
    /// </summary>
    [Theory]
    [InlineData(TutorialStepType.Bless, true, 0)]
    [InlineData(TutorialStepType.Bless, false, 0)]
    [InlineData(TutorialStepType.AfterFloorClear, true, 1)]
    [InlineData(TutorialStepType.AfterEnemyKill, false, 1)]
    public void A_lesson_that_begins_during_a_blow_lets_no_press_cut_it_short(
        TutorialStepType step,
        bool isKeyDown,
        int steps
    )
    {
        Player hero = Play.ActivePlayer;
        Vector2Int from = hero.ThisGrid.pos;
        hero.PerformAttackAction(hero.normalAttack);
        // The blow is still going on, so this press can only wait. The lesson begins 0.07 seconds
        // later, with the key still down or already released, and decides what becomes of the
        // waiting step.
        Driver.KeyDown(Key.W);
        Driver.Run(0.05f);
        if (!isKeyDown)
            Driver.KeyUp(Key.W);
        Driver.Run(0.02f);
        BeginLesson(step, 0.05f);
        Driver.KeyUp(Key.W);
        Driver.Run(0.5f);
        // Bless drops the press, so he stays at `from`. The two remarks let it through, and he
        // ends one cell further in y, even where the key was held until after the lesson began.
        Assert.Equal(from + new Vector2Int(0, steps), hero.ThisGrid.pos);
    }

    /// <summary>
    /// Takes hold of time and HUD and gives neither back, so a test can see whether the manager
    /// does.
    /// </summary>
    sealed class FaultyLesson : TutorialStepData
    {
        readonly bool _fails;

        public FaultyLesson(TutorialStepType step, bool fails) => (Name, _fails) = ($"{step}", fails);

        public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
        {
            hold.StopTime();
            Screen.ShowBlocker(fadesHud: true);
            // The lesson is well under way before it breaks, so the error arises while the
            // sequence runs and not in the call that starts it. Without `_fails` the routine
            // simply ends here, with time still stopped.
            yield return null;
            if (_fails)
                throw new InvalidOperationException("broken");
        }
    }
}
