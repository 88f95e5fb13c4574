/*
 * Lets UnpaidClaims keep and send the claims for cleared wave levels, and merges the progress in
 * each answer into WaveModeProgressCache. MayGrow isn't overridden, so ClaimAgain sends every
 * stored claim.
 */
using OutGame.Backend;

/// <summary>The claims for levels of waves. Those of all chapters lie in one place.</summary>
sealed class WaveClaims : UnpaidClaims<WaveModeClaimRequest, WaveModeClaimResponse>
{
    public const string AllChapters = "";

    /// <summary>
    /// The chapter is left out of the key, so Of gives the same list whichever chapter is asked
    /// for.
    /// </summary>
    protected override string KeyOf(string uid, string chapter) => "wave.pending.claims." + uid;

    protected override List<WaveModeClaimRequest> Read(string key) => StoredJson.Read<PendingClaims>(key)?.items ?? [];

    protected override object Pack(List<WaveModeClaimRequest> claims) => new PendingClaims { items = claims };

    protected override string IdOf(WaveModeClaimRequest claim) => claim.claimId;

    protected override Task<WaveModeClaimResponse> Ask(WaveModeClaimRequest claim) =>
        BackendClients.WaveMode.ClaimClearAsync(claim, CancellationToken.None);

    protected override List<RoutedRewardEntryDto>? Take(WaveModeClaimResponse answer, WaveModeClaimRequest claim)
    {
        // Null makes Send stop before Forget, so the claim stays stored and is sent again later.
        if (answer.progress is not { } progress || answer.claimId != claim.claimId)
            return null;
        // Answers may overtake each other, and what was won is never lost again.
        if (WaveModeProgressCache.Chapters.Find(claim.chapterId) is { } known)
        {
            // The merge must come before Take, which replaces what is known. Level 4 told after 6
            // stays 6, and claimed levels [1, 2] and [2, 3] become [1, 2, 3].
            progress.highestClearedLevel = Math.Max(progress.highestClearedLevel, known.highestClearedLevel);
            progress.firstClearRewardClaimedLevels =
            [
                .. progress.firstClearRewardClaimedLevels.Union(known.firstClearRewardClaimedLevels),
            ];
        }
        WaveModeProgressCache.Chapters.Take(progress);
        return answer.grantedRewards ?? [];
    }

    sealed class PendingClaims
    {
        public List<WaveModeClaimRequest> items = [];
    }
}
