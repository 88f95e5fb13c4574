using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Claims the rewards of waves that were won. Claims that aren't paid yet are sent again at each start, and whenever
/// the screen of the waves asks how far the player came.
/// </summary>
public static class WaveModeProgressService
{
    /// <summary>Empty while nobody is signed in.</summary>
    public static string CurrentAccountUid => AuthRuntimeContext.Uid;

    static WaveClaims Claims => Game.Own<WaveClaims>();

    /// <summary>
    /// Sends the claims that aren't paid yet, and then asks how far the player came, unless that is known. False when
    /// the server hasn't told it yet, neither now nor earlier.
    /// </summary>
    public static async Task<bool> EnsureLoadedAsync(string chapterId)
    {
        if (CurrentAccountUid.Length == 0 || chapterId.Length == 0)
            return false;
        await ClaimUnpaidAsync();
        return await WaveModeProgressCache.Chapters.Read(chapterId);
    }

    /// <summary>Sends the claims of all chapters that aren't paid yet.</summary>
    public static Task ClaimUnpaidAsync() => Claims.ClaimAgain(WaveClaims.AllChapters);

    /// <summary>Keeps a claim, which is sent at the next start if its run never comes to its result.</summary>
    internal static void Keep(WaveModeClaimRequest won) => Claims.Keep(WaveClaims.AllChapters, won);

    internal static void Forget(WaveModeClaimRequest won) => Claims.Forget(WaveClaims.AllChapters, won);

    /// <summary>Null without a usable answer. Calls for the same claim share one request.</summary>
    /// <exception cref="InvalidOperationException">Another claim has the same id.</exception>
    public static Task<WaveModeClaimResponse?> ClaimClearAsync(WaveModeClaimRequest request)
    {
        if (
            request is not { markCleared: true, claimId.Length: > 0, chapterId.Length: > 0, challengeLevel: >= 1 }
            || CurrentAccountUid.Length == 0
        )
            return Task.FromResult<WaveModeClaimResponse?>(null);
        if (
            Claims.Of(WaveClaims.AllChapters).Find(claim => claim.claimId == request.claimId) is { } known
            && (known.chapterId, known.challengeLevel) != (request.chapterId, request.challengeLevel)
        )
            throw new InvalidOperationException("Wave claim identity changed.");
        return Claim();

        async Task<WaveModeClaimResponse?> Claim() =>
            await Claims.Claim(WaveClaims.AllChapters, request) is { ok: true } paid ? paid : null;
    }

    /// <summary>The rewards that the player is shown.</summary>
    public static List<RewardPopup.RewardItemData> GetDisplayRewards(WaveModeClaimResponse? response) =>
        response is { ok: true } ? GrantedThings.Of(RewardSettlement.From(response.grantedRewards)) : [];
}
