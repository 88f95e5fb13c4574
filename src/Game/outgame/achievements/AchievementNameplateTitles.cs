using System.Globalization;
using Engine;

/// <summary>What the ranks of adventurers are called, and their banners.</summary>
public static class AchievementNameplateTitles
{
    /// <param name="rankNumber">From 1 to 10. Any other number counts as the nearest of them.</param>
    public static string GetEntryKeyForRank(int rankNumber) =>
        string.Create(CultureInfo.InvariantCulture, $"UI_AdventureTeam_Rank{Math.Clamp(rankNumber, 1, 10)}_Name");

    /// <param name="rankNumber">From 1 to 10.</param>
    public static Picture BannerOf(int rankNumber) =>
        Game.Of<PictureBook>()[string.Create(CultureInfo.InvariantCulture, $"ranks/large/{rankNumber}")];
}
