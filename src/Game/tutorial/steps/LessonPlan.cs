using System.Collections;
using Engine;

/// <summary>
/// What each step does. A step without anything of its own says its lines, and ends when they were read.
/// </summary>
static class LessonPlan
{
    public static IEnumerator Of(TutorialManager lessons, LessonHold hold, TutorialStepData step, SceneObject? hero) =>
        step.stepType switch
        {
            TutorialStepType.WakeUp => new WakingLesson(lessons, hold).Run(step, hero),
            TutorialStepType.BreakObstacle => FirstFloorLessons.BreakObstacle(lessons, hold, step, hero),
            TutorialStepType.AfterBreakObstacle => FirstFloorLessons.AfterBreakObstacle(lessons, hold, step, hero),
            TutorialStepType.EnemyEncounter => new DodgeLesson(lessons, hold).Run(step, hero),
            TutorialStepType.AfterDodge => FirstFloorLessons.AfterDodge(lessons, hold, step, hero),
            TutorialStepType.AfterEnemyKill => FirstFloorLessons.AfterEnemyKill(lessons, hold, step, hero),
            TutorialStepType.SkillActive => new ChargeLesson(lessons, hold).Run(step, hero),
            TutorialStepType.AfterFloorClear => BlessingLessons.LightTheWay(
                lessons,
                hold,
                TutorialFloorTriggerType.Guide_FirstDoor,
                step,
                hero
            ),
            TutorialStepType.Alter => BlessingLessons.LightTheWay(
                lessons,
                hold,
                TutorialFloorTriggerType.Guide_AfterAlter,
                step,
                hero
            ),
            TutorialStepType.Bless => BlessingLessons.Bless(lessons, step, hero),
            TutorialStepType.Pickaxe => BlessingLessons.Pickaxe(lessons, hold, step, hero),
            TutorialStepType.AfterBless2 => BlessingLessons.LightTheWay(
                lessons,
                hold,
                TutorialFloorTriggerType.Guide_Floor2Door,
                step,
                hero
            ),
            TutorialStepType.Floor3Clear => BlessingLessons.LightTheWay(
                lessons,
                hold,
                TutorialFloorTriggerType.Guide_Floor3Door,
                step,
                hero
            ),
            TutorialStepType.Floor4Clear => BlessingLessons.LightTheWay(
                lessons,
                hold,
                TutorialFloorTriggerType.Guide_Floor4Door,
                step,
                hero
            ),
            TutorialStepType.UnlockCurseSlot => BlessingLessons.UnlockCurseSlot(lessons, step, hero),
            TutorialStepType.BingoComplete => BlessingLessons.BingoComplete(lessons, step, hero),
            TutorialStepType.WakeUp2
            or TutorialStepType.AfterPickaxe
            or TutorialStepType.Bless2
            or TutorialStepType.Floor3Arrival
            or TutorialStepType.AlterActive
            or TutorialStepType.Floor6Clear
            or TutorialStepType.Floor2Arrival
            or TutorialStepType.Floor5Arrival
            or TutorialStepType.Floor6Arrival => FirstFloorLessons.Remark(lessons, hold, step, hero),
            TutorialStepType.Karma => KarmaLessons.Karma(lessons, hold, step),
            TutorialStepType.AfterKarma => KarmaLessons.AfterKarma(lessons, hold, step, hero),
            TutorialStepType.CampArrival => CampLessons.Arrive(lessons, hold, step, hero),
            TutorialStepType.CampBonfireInteract => CampLessons.LightFire(lessons, step, hero),
            TutorialStepType.GameOver => CampLessons.Fall(lessons, step, hero),
            TutorialStepType.KarmaShop => CampLessons.OpenShop(lessons, step, hero),
            TutorialStepType.KarmaShopReturn => CampLessons.LeaveShop(lessons, hold, step, hero),
            TutorialStepType.CampWakeUp => new WakingTour(lessons, hold).Run(step, hero),
            TutorialStepType.HeroPickUp => new HeroTour(lessons, hold).Run(step),
            TutorialStepType.AstraContentUnlock => new SeedTour(lessons).Run(step, hero),
            TutorialStepType.PrisonClear => CampLessons.LeaveCamp(lessons, step, hero),
            _ => lessons.Words.Co_SayAll(step, hero),
        };
}
