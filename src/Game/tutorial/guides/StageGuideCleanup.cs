public static class StageGuideCleanup
{
    /// <summary>A component that is switched off can't fade anything any more.</summary>
    public static bool UseImmediateTeardown(bool componentActiveAndEnabled) => !componentActiveAndEnabled;

    /// <summary>False when the guide's message was replaced by another one, which must stay.</summary>
    public static bool ShouldHideOwnedDisplay(bool shownByGuide, bool stillOwnedByGuide) =>
        shownByGuide && stillOwnedByGuide;
}
