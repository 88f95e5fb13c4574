/*
 * Hides the guide light of the camp, waits, and then says all lines of the step.
 */
using System.Collections;
using Engine;

/// <summary>Lets the hero watch the flames before he speaks.</summary>
sealed class FireLesson : CampLesson
{
    const float FireSeconds = 1.5f;

    /// <summary>
    /// ArrivalLesson reads the same flag, so the save counts both as taught together.
    /// </summary>
    public override bool? IsSaved => Save.IsCampBonfireInteractCompleted;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        Lessons.Lights.Hide(TutorialFloorTriggerType.Guide_Camp);
        yield return Wait.RealSeconds(FireSeconds);
        yield return Words.Co_SayAll(this, speaker);
    }
}
