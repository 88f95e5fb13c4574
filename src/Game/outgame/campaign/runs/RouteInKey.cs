using System.Globalization;

namespace OutGame.Backend;

/// <summary>
/// Writes a stage of the campaign into the key of an item, together with what was measured in the run. The payloads
/// have no fields for that: they only know a stage by its number in the list of all stages.
/// </summary>
static class RouteInKey
{
    const string Prefix = "route:",
        Measured = "measured";

    /// <param name="rest">The rest of the key.</param>
    /// <param name="measured">Null before the run has ended.</param>
    public static string Add(CampaignStageRoute? route, string rest, CampaignStageClearMetrics? measured = null)
    {
        if (route is not { IsValid: true })
            return rest;
        string metrics = measured is { metricsComplete: true }
            ? $"{Measured}:{measured.playerHitCount}:{measured.bossDefeatElapsedMilliseconds}:"
            : "";
        return $"{Prefix}{route.chapterId}:{(int)route.difficulty}:{route.stageIndex}:{metrics}{rest}";
    }

    /// <summary>What was measured in the run. Marked as incomplete if the key doesn't tell.</summary>
    public static CampaignStageClearMetrics ReadMeasured(string key) =>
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

    /// <summary>The stage in the key; null if there is none.</summary>
    public static CampaignStageRoute? Read(string key) =>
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
