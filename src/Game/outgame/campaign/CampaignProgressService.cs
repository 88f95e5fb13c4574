using System.Diagnostics.CodeAnalysis;
using OutGame.Backend;

/// <summary>The campaign: its chapters, stages and stars.</summary>
public partial class CampaignProgressService
{
    public const string Chapter1Id = "main_001";

    /// <summary>Where the run in progress takes place, if that is the campaign.</summary>
    public static bool TryGetActiveRoute([NotNullWhen(true)] out CampaignStageRoute? route)
    {
        route = SaveLoadDataManager.Instance?.ActiveRun.campaignRoute;
        return route is { IsValid: true };
    }

    /// <summary>The server's number counts, also when it is lower than ours.</summary>
    /// <param name="value">The lowest number when the server has told none.</param>
    public static void ApplyConfirmedHighestNormalStageCleared(int value)
    {
        if (value == int.MinValue || SaveLoadDataManager.Instance is not { } save) return;
        save.Server.highestNormalStageCleared = Math.Max(-1, value);
        save.Server.RefreshEventModeUnlocks();
        save.SaveAccountSoon();
    }

    public static void ApplyAuthoritativeProgress(CampaignProgressData progress, bool saveImmediately)
    {
        if (SaveLoadDataManager.Instance is not { } save) return;
        save.Server.campaignProgress = progress;
        save.SaveCheckpoint(SaveMode.MetaOnly, saveImmediately);
    }

    /// <summary>Stars were paid for.</summary>
    /// <param name="isBalanceOld">The answer tells how many gems there were, not how many there are.</param>
    public static void ApplyClaimStarRewardsResponse(CampaignClaimStarRewardsResponse response, bool isBalanceOld)
    {
        if (response.campaignProgress is { } progress) ApplyAuthoritativeProgress(progress, saveImmediately: false);
        RewardSettlement.ApplyConfirmed([new("StarGem", response.rewardAmount, "wallet", response.newStarGemBalance)], freshGrant: !isBalanceOld);
    }

    /// <summary>The number under which the best floors of a campaign stage are kept.</summary>
    public static bool TryGetSurvivalStageKey(CampaignStageRoute? route, out int key)
    {
        key = 0;
        if (route is not { IsValid: true, stageIndex: < 5000 }) return false;
        string chapter = route.chapterId[(route.chapterId.LastIndexOf('_') + 1)..];
        if (chapter.Length == route.chapterId.Length || !int.TryParse(chapter, System.Globalization.NumberStyles.None, null, out int number) || number is < 1 or > 99999) return false;
        key = 1_000_000 + number * 10_000 + (route.difficulty == CampaignDifficulty.Hard ? 5000 : 0) + route.stageIndex;
        return true;
    }
}
