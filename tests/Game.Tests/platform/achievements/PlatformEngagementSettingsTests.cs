/*
 * Builds settings from a game ID, a number of achievement rows and a trigger name, and checks
 * which message GoogleConfigurationError returns for them. Null means that it finds nothing wrong.
 */
using OutGame.Platform;
using Xunit;

public sealed class PlatformEngagementSettingsTests
{
    /// <summary>
    /// Each case but the last breaks one rule and keeps the others, so the cases don't depend on
    /// the order of the checks. A trigger has to match in its exact case: a number in its place is
    /// refused just as clearStage is. The 0 in that message fits the first achievement, whose key
    /// is also 0.
    /// </summary>
    [Theory]
    [InlineData("", 10, "ClearStage", "Google Play Games project ID is missing.")]
    [InlineData("12a", 10, "ClearStage", "Google Play Games project ID must contain digits only.")]
    [InlineData(
        "12",
        9,
        "ClearStage",
        "Configure at least 10 Google Play Games achievements before enabling the integration."
    )]
    [InlineData("12", 10, "24", "Invalid existing achievement trigger/tier: 0")]
    [InlineData("12", 10, "clearStage", "Invalid existing achievement trigger/tier: 0")]
    [InlineData("12", 10, "ClearStage", null)]
    public void A_mistake_in_the_settings_is_named(string gameId, int rows, string trigger, string? error) =>
        Assert.Equal(
            error,
            new PlatformEngagementSettings
            {
                enableGooglePlayGames = true,
                googleGameId = gameId,
                achievements =
                [
                    .. Enumerable
                        .Range(0, rows)
                        .Select(row => new PlatformAchievementMapping
                        {
                            key = $"{row}",
                            triggerType = trigger,
                            googleAchievementId = $"id{row}",
                        }),
                ],
            }.GoogleConfigurationError()
        );
}
