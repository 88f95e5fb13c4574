using System.Collections.Immutable;

/// <summary>What the special modes have in common. Their prices and levels stand in files of their own.</summary>
public static partial class EventModeData
{
    public const int ClassicMaxLevel = ChallengeRules.Levels;
    public const int BorderBlockadeMaxLevel = 5;
    public const int ClassicCheckpointFullClearFloor = ChallengeRules.Floors;

    // Nothing reads these: the levels stand in their table, and the checkpoints and the keys of a day in the rules.
    public const int GoldenGhoulMaxLevel = 10;
    public const int ClassicCheckpointCount = 4;
    public const int DailyKeyRefillAmount = 3;

    public static ImmutableArray<int> ClassicCheckpointFloors =>
        [.. Rules.classicCheckpoints.Select(static checkpoint => checkpoint.floor)];

    /// <summary>The star gems for each checkpoint.</summary>
    public static ImmutableArray<int> ClassicCheckpointRewards =>
        [.. Rules.classicCheckpoints.Select(static checkpoint => checkpoint.starGems)];

    /// <summary>The same rules that the server reads.</summary>
    static Economy Rules => UserCurrencyManager.Rules;
}
