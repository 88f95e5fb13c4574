/// <summary>The plate behind a player's name.</summary>
public static class AchievementNameplateRules
{
    public static int ComputeTierIndexFromScore(int score) => Math.Clamp(score / 1000, 0, 9);
}
