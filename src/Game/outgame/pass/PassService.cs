using System.Diagnostics.CodeAnalysis;
using System.Text;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The entrance to the passes. A pass has levels that come with one kind of play, and each level has a free reward and
/// one of the special side. The server counts and pays; <see cref="PassReads"/> keeps its answers.
/// </summary>
public static partial class PassService
{
    static PassReads Reads => Game.Own<PassReads>();
    static TakenPassLevels Taken => Game.Own<TakenPassLevels>();

    // Reading. Nothing here throws: null means that there is no answer, and that nothing is known from before.

    /// <param name="forceRefresh">Ignores what is known, and asks even if a request is under way.</param>
    public static async Task<List<BattlePassListEntry>?> GetBattlePassListAsync(bool forceRefresh)
    {
        await BackendClient.Ask(Reads.ReadList(forceRefresh));
        return Reads.FindList();
    }

    /// <inheritdoc cref="GetBattlePassListAsync"/>
    public static async Task<BattlePassDetail?> GetBattlePassDetailAsync(string passId, bool forceRefresh)
    {
        await BackendClient.Ask(Reads.ReadDetail(passId, forceRefresh));
        return Reads.FindDetail(passId);
    }

    public static bool TryGetCachedBattlePassList([NotNullWhen(true)] out List<BattlePassListEntry>? entries) =>
        (entries = Reads.FindList()) is not null;

    public static bool TryGetCachedBattlePassDetail(string passId, [NotNullWhen(true)] out BattlePassDetail? detail) =>
        (detail = Reads.FindDetail(passId)) is not null;

    // Called when the known passes have become out of date.

    /// <summary>Levels of some passes are stages that were cleared, and there are more of them now.</summary>
    public static void InvalidateCachesForStageProgress() => Reads.Forget();

    /// <summary>Levels of some passes are floors of the mine.</summary>
    public static void InvalidateCachesForHiddenMineProgress() => Reads.Forget();

    /// <summary>Levels of some passes are pieces of equipment that were drawn.</summary>
    public static void InvalidateCachesForEquipmentDrawProgress() => Reads.Forget();

    /// <summary>Levels of some passes are those of the star seeds.</summary>
    public static void InvalidateCachesForAstraProgress() => Reads.Forget();

    /// <summary>The server has given points for the pass.</summary>
    public static void ApplyPassExpToAllCaches(int amount)
    {
        if (amount > 0)
            Reads.Forget();
    }

    /// <summary>Reads a pass anew, since something was paid for it.</summary>
    internal static void OnBattlePassPurchasedInvalidateCaches(string passId) => Reads.Forget(passId);

    /// <summary>Forgets everything, since another account plays from now on.</summary>
    public static void ClearAccountScopedCache()
    {
        Reads.Forget();
        Taken.Clear();
        Reads.Draws.Clear();
    }

    // What the player has seen.

    /// <summary>Whether some pass has a reward to take. Null when the passes can't be read.</summary>
    public static async Task<bool?> HasNewsAsync() =>
        (await GetBattlePassListAsync(forceRefresh: false))?.Exists(static pass => pass.hasClaimableReward);

    /// <summary>
    /// The key under which is stored whether a player has seen a pass. Null without a player or a pass.
    /// </summary>
    public static string? GetPassViewedPreferenceKey(string? uid, string passId)
    {
        return string.IsNullOrEmpty(uid) || string.IsNullOrEmpty(passId)
            ? null
            : $"commerce.pass.viewed.{Encode(uid)}.{Encode(passId)}";

        static string Encode(string text) => Convert.ToBase64String(Encoding.UTF8.GetBytes(text));
    }

    public static bool IsPassUnseen(string passId) =>
        ViewedKeyOf(passId) is { } key && Game.Of<KeyValueStore>().GetInt(key) == 0;

    public static void MarkPassDetailViewed(string passId)
    {
        KeyValueStore kept = Game.Of<KeyValueStore>();
        if (ViewedKeyOf(passId) is not { } key || kept.GetInt(key) != 0)
            return;
        kept.SetInt(key, 1);
        kept.Flush();
        FixedCanvasManager.InstanceOrNone?.RequestCampPinRefresh(CampPinTarget.Pass);
    }

    static string? ViewedKeyOf(string passId) => GetPassViewedPreferenceKey(AuthRuntimeContext.Uid, passId);

    // Claims. In passes with points, the rewards are shown at once and the claim waits in the queue. All other claims
    // wait for the server.

    public static async Task<(bool Success, Dictionary<string, int>? Rewards)> ClaimBattlePassRewardAsync(
        string passId,
        int tierIndex
    ) =>
        passId.Length > 0 && tierIndex > 0 && (await PassRewardClaims.Take(passId, tierIndex)).Granted is { } paid
            ? (true, RewardSettlement.SumOf(RewardSettlement.From(paid.rewards)))
            : (false, null);

    public static async Task<(
        bool Success,
        int ClaimedCount,
        Dictionary<string, int>? Rewards
    )> ClaimAllBattlePassRewardsAsync(string passId) =>
        passId.Length > 0
        && (await PassRewardClaims.TakeAll(passId)).Granted is { claimedLevels.Count: > 0 and var count } paid
            ? (true, count, RewardSettlement.SumOf(RewardSettlement.From(paid.rewards)))
            : (false, 0, null);

    /// <summary>Called when a claim is in the queue. All rewards up to these levels look taken from now on.</summary>
    public static void MarkPendingPassClaimedLevels(string passId, int freeClaimedLevel, int premiumClaimedLevel)
    {
        if (!string.IsNullOrEmpty(passId))
            Taken.Mark(passId, freeClaimedLevel, premiumClaimedLevel);
    }

    /// <summary>Whether the server has paid nothing, though the player was shown rewards.</summary>
    public static bool ShouldRetryPassClaimAllEmptyResponse(string passId, PassClaimAllResponse resp) =>
        !string.IsNullOrEmpty(passId)
        && resp is { ok: true, idempotent: false, claimedLevels.Count: 0 }
        && Taken.IsAhead(passId, 0, 0);

    /// <summary>Called when a claim from the queue has its answer.</summary>
    public static void ApplyPassClaimAllReconcile(string passId, PassClaimAllResponse resp, bool rejected)
    {
        if (string.IsNullOrEmpty(passId))
            return;
        Taken.Settle(AuthRuntimeContext.Uid, passId, rejected ? [] : resp.claimedLevels);
        OnBattlePassPurchasedInvalidateCaches(passId);
        RefreshPassDiscoveryAfterClaim();
    }

    /// <summary>Called when a claim was given up. Its rewards can be taken again.</summary>
    /// <param name="uid">The player who had made the claim.</param>
    public static void RollbackPendingPassClaim(string uid, string passId)
    {
        Taken.Settle(uid, passId, []);
        if (uid == AuthRuntimeContext.Uid)
            OnBattlePassPurchasedInvalidateCaches(passId);
    }

    /// <summary>Lets the camp and the list of passes read the passes anew.</summary>
    internal static void RefreshPassDiscoveryAfterClaim()
    {
        FixedCanvasManager.InstanceOrNone?.RequestCampPinRefresh(CampPinTarget.Pass);
        PopupCanvasManager
            .InstanceOrNone?.FindPopup<PassEnterPopupsPopupUI>()
            ?.Controller.RefreshFromServerThenRedraw();
    }

    public static void LogCommittedPassClaimAllAnalytics(string passId, PassClaimAllResponse resp) =>
        PassRewardClaims.Report(passId, resp);

    // Points for star gems.

    /// <returns>Whether the points were bought, and how many star gems are left.</returns>
    public static async Task<(bool Success, int? NewStarGem)> PurchasePassPointsAsync(string passId, int points) =>
        passId.Length > 0 && points > 0 && (await PassPointPurchases.Buy(passId, points)).Granted is { } bought
            ? (true, bought.newStarGem)
            : (false, null);

    // What the server must know before a claim.

    public static async Task SyncStageProgressToServerAsync()
    {
        int highest = GetLocalHighestNormalStageClearedForMerge();
        if (highest < 0)
            return;
        ServerAnswer<MergeHighestNormalStageClearedResponse> told = await BackendClient.Ask(
            BackendClients.Save.MergeHighestNormalStageClearedAsync(highest, CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return;
        CampaignProgressService.ApplyConfirmedHighestNormalStageCleared(answer.highestNormalStageCleared);
        InvalidateCachesForStageProgress();
        CampaignProgressService.NotifyHighestNormalStageClearedChanged();
    }

    public static async Task SyncEquipmentDrawCountFromServerAsync()
    {
        await GachaManager.Instance.GetFreeGachaStatusAsync();
        InvalidateCachesForEquipmentDrawProgress();
    }
}
