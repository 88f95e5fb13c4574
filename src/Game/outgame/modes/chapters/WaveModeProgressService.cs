using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Claims the rewards of waves that were won. Each claim is kept on this device until the server has confirmed it, and
/// is sent again at each start and whenever the screen of the waves asks how far the player came.
/// </summary>
public static class WaveModeProgressService
{
    const string PendingPrefix = "wave.pending.claims.";

    /// <summary>Empty while nobody is signed in.</summary>
    public static string CurrentAccountUid => AuthRuntimeContext.Uid;

    /// <summary>The oldest claim comes first.</summary>
    static List<WaveModeClaimRequest> Unpaid
    {
        get => StoredJson.Read<PendingClaims>(PendingPrefix + CurrentAccountUid)?.items ?? [];
        set => StoredJson.Write(PendingPrefix + CurrentAccountUid, new PendingClaims { items = value });
    }

    /// <summary>
    /// Sends the claims that aren't confirmed yet, and then asks how far the player came, unless that is known. False
    /// when the server hasn't told it yet, neither now nor earlier.
    /// </summary>
    public static async Task<bool> EnsureLoadedAsync(string chapterId)
    {
        if (CurrentAccountUid.Length == 0 || chapterId.Length == 0)
            return false;
        await ClaimUnpaidAsync();
        return await WaveModeProgressCache.Chapters.Read(chapterId);
    }

    /// <summary>Sends all claims that aren't confirmed yet.</summary>
    public static async Task ClaimUnpaidAsync()
    {
        foreach (WaveModeClaimRequest claim in Unpaid)
            await ClaimClearAsync(claim);
    }

    /// <summary>Null without a usable answer. Calls for the same claim share one request.</summary>
    /// <exception cref="InvalidOperationException">Another claim has the same id.</exception>
    public static Task<WaveModeClaimResponse?> ClaimClearAsync(WaveModeClaimRequest request)
    {
        if (
            request is not { markCleared: true, claimId.Length: > 0, chapterId.Length: > 0, challengeLevel: >= 1 }
            || CurrentAccountUid.Length == 0
        )
            return Task.FromResult<WaveModeClaimResponse?>(null);
        List<WaveModeClaimRequest> unpaid = Unpaid;
        if (unpaid.Find(claim => claim.claimId == request.claimId) is not { } known)
            Unpaid = [.. unpaid, request];
        else if ((known.chapterId, known.challengeLevel) != (request.chapterId, request.challengeLevel))
            throw new InvalidOperationException("Wave claim identity changed.");
        return Game.Own<Sent>()
            .Claims.GetAsync(request.claimId, () => ClaimAsync(request), forceRefresh: false, CancellationToken.None);
    }

    /// <summary>The rewards that the player is shown.</summary>
    public static List<RewardPopup.RewardItemData> GetDisplayRewards(WaveModeClaimResponse? response) =>
        response is { ok: true } ? [.. GrantedThings.Of(response.grantedRewards)] : [];

    static async Task<WaveModeClaimResponse?> ClaimAsync(WaveModeClaimRequest request)
    {
        ServerAnswer<WaveModeClaimResponse> said = await BackendClient.Ask(
            BackendClients.WaveMode.ClaimClearAsync(request, CancellationToken.None)
        );
        if (said.Granted is not { progress: { } progress } answer || answer.claimId != request.claimId)
            return null;
        WaveModeProgressCache.Chapters.Take(progress);
        Unpaid = Unpaid.FindAll(claim => claim.claimId != request.claimId);
        if (answer.grantedRewards is { Count: > 0 })
            UserCurrencyManager.Instance.SyncBalancesAsync(silent: true).Watch("reading the purse");
        return answer;
    }

    sealed class PendingClaims
    {
        public List<WaveModeClaimRequest> items = [];
    }

    sealed class Sent
    {
        /// <summary>Serves only callers who wait at the same time.</summary>
        public ReadCache<WaveModeClaimResponse?> Claims { get; } = new(TimeSpan.Zero);
    }
}
