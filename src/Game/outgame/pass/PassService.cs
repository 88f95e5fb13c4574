/// <summary>Passes whose rewards come with levels. There are none yet.</summary>
public static class PassService
{
    /// <summary>Its levels are stages that were cleared, and the server may hear of those later than of the claim.</summary>
    /// <param name="progressionMode">Null when only the id is known.</param>
    public static bool IsStageClearPass(string? progressionMode, string? passId) => progressionMode is "stage_clear" or "campaign_stage_clear"
        || passId?.Contains("stageclear", StringComparison.OrdinalIgnoreCase) == true || passId?.Contains("stage_clear", StringComparison.OrdinalIgnoreCase) == true;

    /// <summary>The player was shown more than the server has paid.</summary>
    public static bool ShouldRetryPassClaimAllEmptyResponse(string? passId, PassClaimAllResponse resp) => false;

    public static void ApplyPassClaimAllReconcile(string? passId, PassClaimAllResponse resp, bool rejected) { }
    /// <summary>Some pass has a reward to take, or was never looked at by this account.</summary>
    public static Task<bool> HasNewsAsync() => Task.FromResult(false);

    public static Task GetBattlePassDetailAsync(string passId, bool forceRefresh) => Task.CompletedTask;

    /// <summary>The server has given points for the pass, and what is known of it is old.</summary>
    public static void ApplyPassExpToAllCaches(int amount) { }

    /// <summary>Levels of some passes are stages that were cleared, and there are more of them now.</summary>
    public static void InvalidateCachesForStageProgress() { }

    /// <summary>Levels of some passes are those of the star seeds.</summary>
    public static void InvalidateCachesForAstraProgress() { }

    /// <summary>Levels of some passes are pieces of equipment that were drawn.</summary>
    public static void InvalidateCachesForEquipmentDrawProgress() { }

    /// <param name="baseline">How many had been drawn when it began.</param>
    public static void ApplyEquipmentDrawPassProgressFromServer(string passId, int baseline, int drawCount) { }
}
