/*
 * Fills in for the later challenge chapters what UnpaidClaims leaves open: the key, the stored
 * record, the request and the use of the answer. The base class stores a claim, sends it and
 * forgets it once Take has accepted the answer.
 */
using OutGame.Backend;

/// <summary>The claims for floors of the later challenge chapters. Each chapter has a place of its own.</summary>
sealed class ChallengeClaims : UnpaidClaims<ChallengeChapterClaimRequest, ChallengeChapterClaimResponse>
{
    protected override string KeyOf(string uid, string chapter) =>
        ChallengeChapterProgressService.KeyOf("challenge.chapter.pending.", uid, chapter);

    protected override List<ChallengeChapterClaimRequest> Read(string key)
    {
        // Merges the single claim with the list, by id. A alone gives [A], and A beside [A, B]
        // stays [A, B]. A claim without an id is dropped, since it couldn't be told from others
        // when replaced or forgotten.
        Envelope? kept = StoredJson.Read<Envelope>(key);
        List<ChallengeChapterClaimRequest> claims = [.. kept?.requests ?? []];
        if (kept?.request is { } old && !claims.Exists(claim => claim.claimId == old.claimId))
            claims.Insert(0, old);
        claims.RemoveAll(static claim => string.IsNullOrWhiteSpace(claim.claimId));
        return claims;
    }

    /// <summary>
    /// The first element exists, because Store packs only a list that isn't empty and deletes the
    /// key otherwise.
    /// </summary>
    protected override object Pack(List<ChallengeChapterClaimRequest> claims) =>
        new Envelope { request = claims[0], requests = claims };

    protected override string IdOf(ChallengeChapterClaimRequest claim) => claim.claimId;

    /// <summary>
    /// True for the claim of the run that can still be continued, which ClaimAgain therefore passes
    /// over.
    /// </summary>
    protected override bool MayGrow(ChallengeChapterClaimRequest claim) =>
        SaveLoadDataManager.Instance.Continues.Open?.progress.classicRun?.rewardClaimId == claim.claimId;

    protected override Task<ChallengeChapterClaimResponse> Ask(ChallengeChapterClaimRequest claim) =>
        BackendClients.Campaign.ClaimChallengeChapterRewardAsync(claim, CancellationToken.None);

    protected override List<RoutedRewardEntryDto> Take(
        ChallengeChapterClaimResponse answer,
        ChallengeChapterClaimRequest claim
    )
    {
        if (answer.progress is { } progress)
            ChallengeChapterProgressService.Chapters.Take(progress);
        return answer.grantedRewards ?? [];
    }

    sealed class Envelope
    {
        /// <summary>The oldest claim. Earlier versions had no list.</summary>
        public ChallengeChapterClaimRequest? request;
        public List<ChallengeChapterClaimRequest> requests = [];
    }
}
