namespace OutGame.Analytics;

public static class AnalyticsTutorialName
{
    public const string Onboarding = "Tutorial_Onboarding";
}
