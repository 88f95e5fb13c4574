using System.Globalization;

namespace OutGame.Backend;

/// <summary>
/// Items that tell of a run name a stage of the first chapter by its number and have no place for any other. Those stand in the
/// key, as the road that leads there.
/// </summary>
static class RouteInKey
{
    const string Prefix = "route:";

    /// <param name="rest">What the key says besides.</param>
    public static string Add(CampaignStageRoute? route, string rest) => IsNamedByNumber(route) ? rest
        : string.Create(CultureInfo.InvariantCulture, $"{Prefix}{route!.chapterId}:{(int)route.difficulty}:{route.stageIndex}:{rest}"); // A number stands for none.

    /// <summary>Null for a stage that is known by its number.</summary>
    public static CampaignStageRoute? Read(string key) =>
        key.StartsWith(Prefix, StringComparison.Ordinal) && key[Prefix.Length..].Split(':', 4) is [{ Length: > 0 } chapter, var difficulty, var stage, _]
            && int.TryParse(difficulty, NumberStyles.None, CultureInfo.InvariantCulture, out int kind) && int.TryParse(stage, NumberStyles.None, CultureInfo.InvariantCulture, out int index)
            ? new() { chapterId = chapter, difficulty = (CampaignDifficulty)kind, stageIndex = index } : null;

    static bool IsNamedByNumber(CampaignStageRoute? route) => route is not { IsValid: true } or { chapterId: StageManager.FirstChapterId, difficulty: CampaignDifficulty.Normal };
}
