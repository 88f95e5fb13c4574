/*
 * Brings chapter, difficulty and index of a stage into one form, so that " Normal " and "normal"
 * give the same key. An invalid identity has an empty key and no parameters.
 */
using System.Globalization;

namespace OutGame.Analytics;

/// <summary>Names a stage of the campaign in events.</summary>
/// <param name="stageIndex">The first one is 0.</param>
public readonly struct AnalyticsStageIdentity(string chapterId, string difficulty, int stageIndex)
{
    public readonly string ChapterId = chapterId.Trim();
    public readonly string Difficulty = difficulty.Trim().ToLowerInvariant();
    public readonly int StageIndex = stageIndex;

    /// <summary>
    /// A default value of this struct never ran the constructor and holds null texts; they count as
    /// invalid here too.
    /// </summary>
    public bool IsValid => !string.IsNullOrEmpty(ChapterId) && !string.IsNullOrEmpty(Difficulty) && StageIndex >= 0;
    public string StageKey =>
        IsValid ? string.Create(CultureInfo.InvariantCulture, $"{ChapterId}:{Difficulty}:{StageIndex}") : "";

    public AnalyticsParam[] ToParameters() =>
        !IsValid
            ? []
            :
            [
                AnalyticsParam.Of("chapter_id", ChapterId),
                AnalyticsParam.Of("difficulty", Difficulty),
                AnalyticsParam.Of("stage_index", StageIndex),
                AnalyticsParam.Of("stage_key", StageKey),
            ];
}
