/// <summary>The ranks of adventurers: one more for each thousand points. Names and banners follow them.</summary>
public static class AchievementNameplateRules
{
    public static int ComputeTierIndexFromScore(int score) => AchievementRanks.IndexOf(score);

    /// <summary>Counted from 1.</summary>
    public static int GetRankNumberFromScore(int score) => ComputeTierIndexFromScore(score) + 1;
}
