/// <summary>Speaks of what karma cards cost, once the player has taken his first one.</summary>
sealed class KarmaPriceLesson : TutorialStepData
{
    public override bool CanBegin =>
        base.CanBegin || (KarmaLesson.IsInNormalRun && Lessons.IsStepCompleted(TutorialStepType.Karma));
}
