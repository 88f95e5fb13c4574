using System.Collections;
using Engine;

/// <summary>Lets the hero speak in the middle of his fight, once the blow has gone past him.</summary>
sealed class MissedBlowLesson : TutorialStepData
{
    const float LongestBlowSeconds = 1.5f;

    public override bool CanBegin => base.CanBegin && Lessons.State.HasDodged;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        yield return Wait.While(
            static () => DodgeLesson.FindFoe() is { CurrentState: CharacterState.Attacking },
            LongestBlowSeconds
        );
        yield return base.Teach(hold, speaker);
    }
}
