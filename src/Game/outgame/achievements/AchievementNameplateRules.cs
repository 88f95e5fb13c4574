/// <summary>The ranks of adventurers: one more for each thousand points. Names and banners follow them.</summary>
public static class AchievementNameplateRules
{
    const int ScoreStep = 1000, MaxBannerIndex = 9;

    public static int ComputeTierIndexFromScore(int score) => Math.Clamp(score / ScoreStep, 0, MaxBannerIndex);

    /// <summary>From 1.</summary>
    public static int GetRankNumberFromScore(int score) => ComputeTierIndexFromScore(score) + 1;
}
