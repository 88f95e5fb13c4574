using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Claims the rewards of waves that were won, and asks the server for the player's progress. Claims are stored on this
/// device until the server has confirmed them, and are sent again before the next request for progress.
/// </summary>
public static class WaveModeProgressService
{
    const string PendingPrefix = "wave.pending.claims.";

    /// <summary>Empty while nobody is signed in.</summary>
    public static string CurrentAccountUid => AuthRuntimeContext.Uid;

    static State Now
    {
        get
        {
            State state = Game.Own<State>();
            if (state.Uid != CurrentAccountUid)
                state.BeginFor(CurrentAccountUid);
            return state;
        }
    }

    /// <summary>
    /// Sends the chapter's claims that aren't confirmed yet, and then asks for its progress, unless that is known.
    /// False when the server hasn't told it yet, neither now nor earlier.
    /// </summary>
    public static async Task<bool> EnsureLoadedAsync(string chapterId)
    {
        State state = Now;
        int epoch = state.Epoch;
        if (state.Uid.Length == 0 || chapterId.Length == 0)
            return false;
        foreach (WaveModeClaimRequest claim in Pending(state.Uid).Where(claim => claim.chapterId == chapterId))
        {
            await ClaimClearAsync(claim);
            if (Now.Epoch != epoch)
                return false;
        }
        if (state.Confirmed.ContainsKey(chapterId))
            return true;
        if (!state.Loads.TryGetValue(chapterId, out Task<bool>? load) || load.IsCompleted)
        {
            load = LoadAsync(chapterId, epoch);
            state.Loads[chapterId] = load;
        }
        return await load;
    }

    /// <summary>Sends all claims that aren't confirmed yet.</summary>
    public static async Task ClaimUnpaidAsync()
    {
        foreach (WaveModeClaimRequest claim in Pending(CurrentAccountUid))
            await ClaimClearAsync(claim);
    }

    /// <summary>Null without a usable answer. Calls for the same claim share one request.</summary>
    /// <exception cref="InvalidOperationException">Another claim has the same id.</exception>
    public static Task<WaveModeClaimResponse?> ClaimClearAsync(WaveModeClaimRequest request)
    {
        State state = Now;
        if (
            request is not { markCleared: true, claimId.Length: > 0, chapterId.Length: > 0, challengeLevel: >= 1 }
            || state.Uid.Length == 0
        )
            return Task.FromResult<WaveModeClaimResponse?>(null);
        var own = new WaveModeClaimRequest
        {
            claimId = request.claimId,
            chapterId = request.chapterId,
            challengeLevel = request.challengeLevel,
            markCleared = true,
        };
        List<WaveModeClaimRequest> pending = Pending(state.Uid);
        WaveModeClaimRequest? known = pending.Find(claim => claim.claimId == own.claimId);
        if (known is not null && (known.chapterId, known.challengeLevel) != (own.chapterId, own.challengeLevel))
            throw new InvalidOperationException("Wave claim identity changed.");
        if (state.Claims.TryGetValue(own.claimId, out Task<WaveModeClaimResponse?>? running) && !running.IsCompleted)
            return running;
        if (known is null)
            pending.Add(own);
        Keep(state.Uid, pending);
        return state.Claims[own.claimId] = ClaimAsync(own, state.Uid, state.Epoch);
    }

    /// <summary>The rewards that the player is shown.</summary>
    public static List<RewardPopup.RewardItemData> GetDisplayRewards(WaveModeClaimResponse? response) =>
        response is { ok: true } ? [.. GrantedThings.Of(response.grantedRewards)] : [];

    static async Task<WaveModeClaimResponse?> ClaimAsync(WaveModeClaimRequest request, string uid, int epoch)
    {
        // Without an answer the same request is sent again.
        ServerAnswer<WaveModeClaimResponse> told = await BackendClient.Ask(
            BackendClients.WaveMode.ClaimClearAsync(request, CancellationToken.None)
        );
        if (
            told.Granted is not { progress: { } progress } answer
            || Now.Epoch != epoch
            || answer.claimId != request.claimId
            || progress.chapterId != request.chapterId
        )
            return null;
        Confirm(request.chapterId, progress);
        List<WaveModeClaimRequest> pending = Pending(uid);
        pending.RemoveAll(claim => claim.claimId == request.claimId);
        Keep(uid, pending);
        if (answer.grantedRewards is { Count: > 0 })
            UserCurrencyManager.Instance.SyncBalancesAsync(silent: true).Watch("reading the purse");
        return answer;
    }

    static async Task<bool> LoadAsync(string chapterId, int epoch)
    {
        ServerAnswer<WaveModeProgressResponse> answer = await BackendClient.Ask(
            BackendClients.WaveMode.GetProgressAsync(chapterId, CancellationToken.None)
        );
        if (answer.Granted is not { progress: { } progress } || Now.Epoch != epoch || progress.chapterId != chapterId)
            return false;
        // The answer to a claim may have come meanwhile, and is newer.
        if (!Now.Confirmed.ContainsKey(chapterId))
            Confirm(chapterId, progress);
        return true;
    }

    /// <summary>Answers may overtake each other, so nothing that was won is taken back.</summary>
    static void Confirm(string id, WaveModeChapterProgress progress)
    {
        var own = new WaveModeChapterProgress
        {
            chapterId = id,
            highestClearedLevel = progress.highestClearedLevel,
            firstClearRewardClaimedLevels = [.. progress.firstClearRewardClaimedLevels],
        };
        if (Now.Confirmed.TryGetValue(id, out WaveModeChapterProgress? before))
        {
            own.highestClearedLevel = Math.Max(own.highestClearedLevel, before.highestClearedLevel);
            own.firstClearRewardClaimedLevels =
            [
                .. own.firstClearRewardClaimedLevels.Union(before.firstClearRewardClaimedLevels),
            ];
        }
        Now.Confirmed[id] = own;
        WaveModeProgressCache.ApplyServerProgress(own);
    }

    static List<WaveModeClaimRequest> Pending(string uid) =>
        StoredJson.Read<PendingClaims>(PendingPrefix + uid)?.items ?? [];

    static void Keep(string uid, List<WaveModeClaimRequest> claims) =>
        StoredJson.Write(PendingPrefix + uid, new PendingClaims { items = claims });

    sealed class PendingClaims
    {
        public List<WaveModeClaimRequest> items = [];
    }

    /// <summary>
    /// What is known of the account that plays. The epoch changes with the account, so that an answer for the one
    /// before can be recognised and dropped.
    /// </summary>
    sealed class State
    {
        public string Uid { get; private set; } = "";
        public int Epoch { get; private set; }
        public Dictionary<string, WaveModeChapterProgress> Confirmed { get; } = [];
        public Dictionary<string, Task<bool>> Loads { get; } = [];
        public Dictionary<string, Task<WaveModeClaimResponse?>> Claims { get; } = [];

        public void BeginFor(string uid)
        {
            Uid = uid;
            Epoch++;
            Confirmed.Clear();
            Loads.Clear();
            Claims.Clear();
        }
    }
}
