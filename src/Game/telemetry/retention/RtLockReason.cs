/*
 * Gives each cause of a closed part of the game a fixed text, and repeats them all in All, which
 * doesn't pick up a new constant by itself.
 */
namespace OutGame.Analytics;

/// <summary>Why a part of the game is still closed.</summary>
public static class RtLockReason
{
    /// <summary>
    /// A text of its own, since RtPayload.Add would leave out an empty one.
    /// </summary>
    public const string None = "none";
    public const string StageRequired = "stage_required";
    public const string LevelRequired = "level_required";
    public const string PreviousStage = "previous_stage";
    public const string Key = "key";
    public const string Satiety = "satiety";
    public const string Schedule = "schedule";
    public const string TutorialRequired = "tutorial_required";
    public const string Unknown = "unknown";

    public static IReadOnlyList<string> All { get; } =
    [None, StageRequired, LevelRequired, PreviousStage, Key, Satiety, Schedule, TutorialRequired, Unknown];
}
