using System.Collections;
using Engine;

/// <summary>What each step does. One that has nothing of its own says its lines, and ends when they were read.</summary>
static class LessonPlan
{
    public static IEnumerator Of(TutorialManager lessons, LessonHold hold, TutorialStepData step, SceneObject? hero) => step.stepType switch
    {
        TutorialStepType.WakeUp => new WakingLesson(lessons, hold).Run(step, hero),
        TutorialStepType.BreakObstacle => FirstFloorLessons.BreakObstacle(lessons, hold, step, hero),
        TutorialStepType.AfterBreakObstacle => FirstFloorLessons.AfterBreakObstacle(lessons, step, hero),
        TutorialStepType.EnemyEncounter => new DodgeLesson(lessons, hold).Run(step, hero),
        TutorialStepType.AfterDodge => FirstFloorLessons.AfterDodge(lessons, hold, step, hero),
        TutorialStepType.SkillActive => new ChargeLesson(lessons, hold).Run(step, hero),
        TutorialStepType.AfterFloorClear => FirstFloorLessons.AfterFloorClear(lessons, step, hero),
        _ => lessons.Words.Co_SayAll(step, hero),
    };
}
