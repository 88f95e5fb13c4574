namespace Server;

/// <summary>The highest level that an account has won in one mode, and what it is called for the game.</summary>
/// <param name="Stored">0 for none.</param>
/// <param name="TellAtStart">Gets the highest level won, and the highest one that is open.</param>
/// <param name="TellWithReward">Gets the same when the mode pays, so that the next level opens at once.</param>
sealed record WonLevels(
    GameModeType Mode,
    WonLevels.Place Stored,
    Action<SaveSnapshotServerFields, int, int> TellAtStart,
    Action<RunClaimEventRewardResponse, int, int> TellWithReward
)
{
    public delegate ref int Place(SpecialModes own);

    public static IReadOnlyList<WonLevels> All { get; } =
    [
        new(
            GameModeType.Classic,
            static own => ref own.highestClassic,
            static (told, won, open) =>
            {
                (told.highestClassicChallengeCleared, told.classicChallengeLevel) = (won, open);
                told.hasHighestClassicChallengeCleared = told.hasClassicChallengeLevel = true;
            },
            static (told, won, open) =>
                (told.progressHighestClassicAfter, told.progressClassicChallengeLevelAfter) = (won, open)
        ),
        new(
            GameModeType.GoldenGhoul,
            static own => ref own.highestGoldenGhoul,
            static (told, won, open) =>
            {
                (told.highestGoldenGhoulCleared, told.goldenGhoulRewardLevel) = (won, open);
                told.hasHighestGoldenGhoulCleared = told.hasGoldenGhoulRewardLevel = true;
            },
            static (told, won, open) =>
                (told.progressHighestGoldenGhoulAfter, told.progressGoldenGhoulRewardLevelAfter) = (won, open)
        ),
        new(
            GameModeType.Stardust,
            static own => ref own.highestStardust,
            static (told, won, open) =>
            {
                (told.highestStardustCleared, told.stardustLevel) = (won, open);
                told.hasHighestStardustCleared = told.hasStardustLevel = true;
            },
            static (told, won, open) =>
                (told.progressHighestStardustAfter, told.progressStardustLevelAfter) = (won, open)
        ),
    ];

    /// <summary>Null for a mode without levels, and for raids, of which <see cref="RaidStanding"/> knows.</summary>
    public static WonLevels? Of(GameModeType mode) => All.FirstOrDefault(one => one.Mode == mode);
}
