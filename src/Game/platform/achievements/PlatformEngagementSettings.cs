/*
 * Holds the table that links the game's achievement tiers to the platform's ids, and checks it
 * before it is used. Load gives the record from the content, and the bridge goes ahead only if
 * Google is switched on and GoogleConfigurationError finds nothing. Both platforms' checks share
 * the row check and differ in the id they read and its greatest length.
 */
using Engine;

namespace OutGame.Platform;

/// <summary>
/// Which of the game's achievements also exist on the platform. While everything is switched off here, none of it runs.
/// </summary>
[Folder("platform", Many = false)]
public sealed class PlatformEngagementSettings : ContentRecord
{
    /// <summary>
    /// Names both the record in the content and the scene object that carries the bridge.
    /// </summary>
    public const string ResourceName = "MorvekPlatformEngagement";

    /// <summary>
    /// The least number holds for Google alone, the length for Game Center alone.
    /// </summary>
    const int FewestAchievements = 10,
        LongestGameCenterId = 100;

    public bool enableGooglePlayGames;

    /// <summary>Switches nothing on: no desktop has a Game Center.</summary>
    public bool enableGameCenter;
    public string googleGameId = "";

    // Nothing reads these two.
    public bool configureSidekick;
    public int sidekickSnoozeSeconds = 300;

    /// <summary>
    /// The order counts: of several achievements found earned in one response, the tracker reports
    /// the upper row first.
    /// </summary>
    public List<PlatformAchievementMapping> achievements = [];

    /// <summary>
    /// Without a record both switches are off, so no bridge is made.
    /// </summary>
    public static PlatformEngagementSettings Load() =>
        Game.Of<Content>().Find<PlatformEngagementSettings>(ResourceName) ?? new();

    /// <summary>Null when there is nothing wrong.</summary>
    public string? GoogleConfigurationError() =>
        !enableGooglePlayGames ? null
        : string.IsNullOrWhiteSpace(googleGameId) ? "Google Play Games project ID is missing."
        : !googleGameId.All(char.IsAsciiDigit) ? "Google Play Games project ID must contain digits only."
        : achievements.Count < FewestAchievements
            ? $"Configure at least {FewestAchievements} Google Play Games achievements before enabling the integration."
        : AchievementConfigurationError("Google", static row => row.googleAchievementId, int.MaxValue);

    /// <inheritdoc cref="GoogleConfigurationError"/>
    public string? GameCenterConfigurationError() =>
        !enableGameCenter ? null
        : achievements.Count == 0 ? "Configure Game Center achievements before enabling the integration."
        : AchievementConfigurationError("Game Center", static row => row.gameCenterAchievementId, LongestGameCenterId);

    /// <summary>
    /// Stops at the first row with an error. Google passes int.MaxValue, which no id exceeds.
    /// </summary>
    string? AchievementConfigurationError(string platform, Func<PlatformAchievementMapping, string> idOf, int longest)
    {
        HashSet<string> keys = [],
            ids = [];
        foreach (PlatformAchievementMapping row in achievements)
        {
            // Checked first, because the messages below name the row by its key. Upper and lower
            // case make different keys.
            if (string.IsNullOrWhiteSpace(row.key) || !keys.Add(row.key))
                return "Achievement mapping keys must be present and unique.";
            // A number such as "3" gives no trigger either. Whether the game has such a tier isn't
            // checked here; the tracker skips a row without one.
            if (row.Trigger is null || row.tierOrder < 1)
                return "Invalid existing achievement trigger/tier: " + row.key;
            string id = idOf(row);
            // The tracker knows achievements by this id alone, so two rows that shared one would
            // count as a single achievement, earned by whichever tier is reached first.
            if (string.IsNullOrWhiteSpace(id) || id != id.Trim() || !ids.Add(id))
                return platform + " achievement IDs must be filled and unique: " + row.key;
            if (id.Length > longest)
                return $"{platform} achievement IDs must not exceed {longest} characters: {row.key}";
        }
        return null;
    }
}
