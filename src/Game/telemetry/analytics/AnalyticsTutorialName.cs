namespace OutGame.Analytics;

public static class AnalyticsTutorialName
{
    public const string Onboarding = "Tutorial_Onboarding";

    /// <summary>The name for lessons beside the way of a new player.</summary>
    public const string Other = "Tutorial_Other";
}
