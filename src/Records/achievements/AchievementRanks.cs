/// <summary>The ranks of adventurers: one more for each thousand points.</summary>
public static class AchievementRanks
{
    public const int Step = 1000;
    public const int Last = 9;

    /// <summary>The rank, counted from 0.</summary>
    public static int IndexOf(int score) => Math.Clamp(score / Step, 0, Last);
}
