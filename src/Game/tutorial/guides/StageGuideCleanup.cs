public static class StageGuideCleanup
{
    /// <summary>Whoever is switched off can't fade anything any more.</summary>
    public static bool UseImmediateTeardown(bool componentActiveAndEnabled) => !componentActiveAndEnabled;

    /// <summary>What somebody else says by now stays.</summary>
    public static bool ShouldHideOwnedDisplay(bool shownByGuide, bool stillOwnedByGuide) =>
        shownByGuide && stillOwnedByGuide;
}
