/*
 * Checks that the SkillActive lesson ends for whoever holds the key or the mouse, and also for
 * whoever never learns it. Each test begins the lesson, plays the input, and watches HasRoutine,
 * which turns false as soon as the lesson lets the hero go.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class ChargeLessonTests : OnFirstFloor
{
    [Fact]
    public void Whoever_holds_the_key_while_he_still_reads_has_charged()
    {
        BeginLesson(TutorialStepType.SkillActive, 1.6f);
        Driver.Press(Key.W, 2.5f);
        Driver.StepUntil(() => !Lessons.HasRoutine, 1);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_was_held_before_the_lesson_charges_until_it_is_let_go(bool byMouse)
    {
        // A point one unit above the hero, turned into canvas coordinates, so that the mouse asks
        // for the same direction as W.
        Vector2 above = Driver.Game.Drawing.Camera.ToCanvas(Hero.Position + new Vector2(0, 1));
        if (byMouse)
            Driver.Touch(InputEvent.Mouse, above);
        else
            Driver.KeyDown(Key.W);
        // One step with the input already down, so that it is older than the lesson.
        Driver.Step();
        BeginLesson(TutorialStepType.SkillActive, 2.5f);
        if (byMouse)
            Driver.Lift(InputEvent.Mouse, above);
        else
            Driver.KeyUp(Key.W);
        Driver.StepUntil(() => !Lessons.HasRoutine, 1);
    }

    [Fact]
    public void Whoever_also_presses_another_key_has_charged_all_the_same()
    {
        BeginLesson(TutorialStepType.SkillActive, 1.6f);
        Driver.KeyDown(Key.W);
        Driver.Run(2);
        // D comes while W is still down after two seconds. It must not break off the charge, which
        // ends as W is let go.
        Driver.KeyDown(Key.D);
        Driver.Run(0.2f);
        Driver.KeyUp(Key.W);
        Driver.StepUntil(() => !Lessons.HasRoutine, 1);
    }

    [Fact]
    public void Whoever_never_finds_out_how_to_charge_may_walk_on()
    {
        BeginLesson(TutorialStepType.SkillActive, 1.6f);
        NewPlayer.Hear(Driver, TutorialStepType.SkillActive);
        // A key that goes on isn't the one that he is to hold.
        Assert.False(Driver.Find<WorldSpaceCanvasRoot>().CurrentSpeechBubble.clickReadyIndicator.IsActive);
        // After 18 seconds the lesson still runs, but from then on a short press is enough to end
        // it.
        Driver.Run(18);
        Assert.True(Lessons.HasRoutine);
        Driver.Press(Key.W);
        Driver.StepUntil(() => !Lessons.HasRoutine, 5);
        Grid before = Play.ActivePlayer.ThisGrid;
        Driver.Press(Key.W);
        Driver.Run(0.5f);
        Assert.NotSame(before, Play.ActivePlayer.ThisGrid);
    }

    [Fact]
    public void Whoever_pauses_for_long_can_still_learn_to_charge()
    {
        BeginLesson(TutorialStepType.SkillActive, 1.6f);
        Driver.Press(Key.Escape);
        // Longer than the whole wait in the test above, so the lesson would be over by now if the
        // time in the settings counted.
        Driver.Run(30);
        Driver.Press(Key.Escape);
        Driver.Run(1);
        Assert.True(Lessons.HasRoutine && Driver.Find<WorldSpaceCanvasRoot>().HasActiveSpeechBubble);
    }

    [Fact]
    public void Whoever_lets_go_of_the_key_in_the_settings_may_walk_on_later()
    {
        BeginLesson(TutorialStepType.SkillActive, 1.6f);
        Driver.KeyDown(Key.W);
        Driver.Press(Key.Escape);
        Driver.Run(1);
        // The key goes up while the settings are open, so there is no release in play to end the
        // lesson. The 25 seconds leave time for the long way out.
        Driver.KeyUp(Key.W);
        Driver.Press(Key.Escape);
        Driver.StepUntil(() => !Lessons.HasRoutine, 25);
    }
}
