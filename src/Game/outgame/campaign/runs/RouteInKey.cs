using System.Globalization;

namespace OutGame.Backend;

/// <summary>
/// Finds the stage of the campaign that a message is about, and what was measured there. Both are fields of the
/// payload; only older releases, whose messages may still wait, wrote them into the key.
/// </summary>
static class RouteInKey
{
    const string Prefix = "route:",
        Measured = "measured";

    /// <param name="told">From the payload. No record is stored as null, so one that isn't valid means none.</param>
    /// <returns>Null for a run that isn't on the campaign.</returns>
    public static CampaignStageRoute? StageOf(CampaignStageRoute? told, string key) =>
        told is { IsValid: true } ? told : ReadStage(key);

    /// <returns>Marked as incomplete if the message doesn't tell.</returns>
    public static CampaignStageClearMetrics MeasuredOf(CampaignStageClearMetrics? told, string key) =>
        told is { metricsComplete: true } ? told : ReadMeasured(key);

    static CampaignStageClearMetrics ReadMeasured(string key) =>
        key.Split(':') is [_, _, _, _, Measured, var hits, var boss, ..]
        && int.TryParse(hits, NumberStyles.None, CultureInfo.InvariantCulture, out int count)
        && int.TryParse(boss, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int milliseconds)
            ? new()
            {
                playerHitCount = count,
                bossDefeatElapsedMilliseconds = milliseconds,
                metricsComplete = true,
            }
            : new();

    static CampaignStageRoute? ReadStage(string key) =>
        key.StartsWith(Prefix, StringComparison.Ordinal)
        && key[Prefix.Length..].Split(':', 4) is [{ Length: > 0 } chapter, var difficulty, var stage, _]
        && int.TryParse(difficulty, NumberStyles.None, CultureInfo.InvariantCulture, out int kind)
        && int.TryParse(stage, NumberStyles.None, CultureInfo.InvariantCulture, out int index)
            ? new()
            {
                chapterId = chapter,
                difficulty = (CampaignDifficulty)kind,
                stageIndex = index,
            }
            : null;
}
