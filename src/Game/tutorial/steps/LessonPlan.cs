/*
 * Turns the type of a tutorial step into the coroutine that plays it, and keeps no state of its
 * own. A step is played by a lesson object created for this one run, by a static method of a group
 * of lessons, or by the Remarks or Words of the manager. Whoever calls it gets an enumerator and
 * has to run it, since the choice alone doesn't play the step.
 */
using System.Collections;
using Engine;

/// <summary>
/// What each step does. Steps that aren't listed only say their lines, and end when the player has read them. All
/// others end their step themselves, and what they do after that is a practice.
/// </summary>
static class LessonPlan
{
    /// <summary>
    /// There is no yield in here, so the choice is made during the call itself, and a lesson object
    /// such as WakingLesson is constructed then, not when the enumerator first advances. The hero
    /// may be null and is passed on unchecked, so each lesson that takes it has to cope with that.
    /// </summary>
    public static IEnumerator Of(TutorialManager lessons, LessonHold hold, TutorialStepData step, SceneObject? hero)
    {
        // A type without an arm raises no error: ClearRoom_NotUse, for example, falls through to
        // the last arm. Taking a type out of the long group above Karma would therefore still
        // compile, but its step would go to Words, which doesn't get the hold, instead of Remarks.
        return step.stepType switch
        {
            TutorialStepType.WakeUp => new WakingLesson(lessons, hold).Run(step, hero),
            TutorialStepType.BreakObstacle => FirstFloorLessons.BreakObstacle(lessons, hold, step, hero),
            TutorialStepType.AfterBreakObstacle => FirstFloorLessons.AfterBreakObstacle(lessons, hold, step, hero),
            TutorialStepType.EnemyEncounter => new DodgeLesson(lessons, hold).Run(step, hero),
            TutorialStepType.AfterDodge => FirstFloorLessons.AfterDodge(lessons, hold, step, hero),
            TutorialStepType.AfterEnemyKill => FirstFloorLessons.AfterEnemyKill(lessons, hold, step, hero),
            TutorialStepType.SkillActive => new ChargeLesson(lessons, hold).Run(step, hero),
            TutorialStepType.AfterFloorClear => LightTheWay(TutorialFloorTriggerType.Guide_FirstDoor),
            TutorialStepType.Alter => LightTheWay(TutorialFloorTriggerType.Guide_AfterAlter),
            TutorialStepType.Bless => BlessingLessons.Bless(lessons, step, hero),
            TutorialStepType.Pickaxe => BlessingLessons.Pickaxe(lessons, hold, step, hero),
            TutorialStepType.AfterBless2 => LightTheWay(TutorialFloorTriggerType.Guide_Floor2Door),
            TutorialStepType.Floor3Clear => LightTheWay(TutorialFloorTriggerType.Guide_Floor3Door),
            TutorialStepType.Floor4Clear => LightTheWay(TutorialFloorTriggerType.Guide_Floor4Door),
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
            or TutorialStepType.Floor6Arrival => lessons.Remarks.Co_Teach(hold, step, hero),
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

        // Captures the arguments of the call, so that an arm names only its way: Floor3Clear gives
        // Guide_Floor3Door, and its own step and hero go along. Only those arms pair a step with
        // its way.
        IEnumerator LightTheWay(TutorialFloorTriggerType way) =>
            BlessingLessons.LightTheWay(lessons, hold, way, step, hero);
    }
}
