using System.Collections;
using Engine;

/// <summary>Teaches to break an obstacle. The key for it works while the hero still speaks.</summary>
sealed class BoxLesson : TutorialStepData
{
    protected override int? MessageCount => 1;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        yield return null;
        hold.Allow(Direction.Up);
        Lessons.EndTutorialSequence();
        Lessons.Remarks.Say(this, speaker);
        Screen.ShowGuide(TutorialBlockerUI.TutorialGuideType.KeyUp, isBlocking: false);
        using var steering = new SteeringPresses();
        while (!steering.HasBegun(Direction.Up, Direction.UpLeft, Direction.UpRight))
            yield return null;
    }
}
