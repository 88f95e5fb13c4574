using System.Collections.Immutable;

/// <summary>What the special modes have in common. Their prices and levels stand in files of their own.</summary>
public static partial class EventModeData
{
    public const int GoldenGhoulMaxLevel = 10;
    public const int ClassicMaxLevel = 15;
    public const int BorderBlockadeMaxLevel = 5;
    public const int ClassicCheckpointCount = 4;
    public const int ClassicCheckpointFullClearFloor = 40;
    public const int DailyKeyRefillAmount = 3;

    public static ImmutableArray<int> ClassicCheckpointFloors { get; } = [10, 20, 30, 40];

    /// <summary>In star gems, one for each checkpoint.</summary>
    public static ImmutableArray<int> ClassicCheckpointRewards { get; } = [100, 100, 100, 300];
}
