using System.Collections;
using Engine;

/// <summary>The hero has broken the box, so no light leads there any more.</summary>
sealed class BrokenBoxLesson : TutorialStepData
{
    public override bool StopsHero => false;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        Lessons.Lights.Hide(TutorialFloorTriggerType.Guide_Obstacle);
        return base.Teach(hold, speaker);
    }
}
