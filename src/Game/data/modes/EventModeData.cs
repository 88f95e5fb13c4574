using System.Collections.Immutable;

/// <summary>What the special modes have in common.</summary>
public static partial class EventModeData
{
    public const int GoldenGhoulMaxLevel = 10;
    public const int ClassicMaxLevel = 15;
    public const int ClassicCheckpointFullClearFloor = 40;

    public static ImmutableArray<int> ClassicCheckpointFloors { get; } = [10, 20, 30, 40];

    /// <summary>The level above the highest one that was cleared.</summary>
    public static int GetGoldenGhoulMaxChallengeLevelFromClears(ServerAuthorityData? server) => NextLevel(server?.highestGoldenGhoulCleared ?? 0, GoldenGhoulMaxLevel);

    public static int GetClassicMaxChallengeLevelFromClears(ServerAuthorityData? server) => NextLevel(server?.highestClassicChallengeCleared ?? 0, ClassicMaxLevel);

    static int NextLevel(int cleared, int most) => Math.Clamp(cleared, 0, most - 1) + 1;
}
