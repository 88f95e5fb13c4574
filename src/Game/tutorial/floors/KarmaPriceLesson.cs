/// <summary>Speaks of what karma cards cost, once the player has taken his first one.</summary>
sealed class KarmaPriceLesson : TutorialStepData
{
    public override bool HasItsPlace =>
        base.HasItsPlace || (KarmaLesson.IsInNormalRun && Lessons.IsStepCompleted(TutorialStepType.Karma));
    public override bool? IsSaved => Save.IsKarmaTutorialDone;

    /// <summary>The save already counts it when the first cards were explained, and it follows them.</summary>
    public override bool WasTaught => false;
}
