using Engine;
using OutGame.Backend;

/// <summary>
/// The claims for rewards of challenge chapters that the server hasn't paid yet, as this device keeps them for each
/// account and chapter.
/// </summary>
static class ChallengeClaims
{
    const string KeyPrefix = "challenge.chapter.pending.";

    /// <summary>The oldest claim comes first.</summary>
    public static List<ChallengeChapterClaimRequest> Of(string uid, string chapterId)
    {
        Envelope? kept = StoredJson.Read<Envelope>(KeyOf(uid, chapterId));
        List<ChallengeChapterClaimRequest> claims = [.. kept?.requests ?? []];
        if (kept?.request is { } old && !claims.Exists(claim => claim.claimId == old.claimId))
            claims.Insert(0, old);
        claims.RemoveAll(static claim => string.IsNullOrWhiteSpace(claim.claimId));
        return claims;
    }

    /// <summary>Takes the place of an older claim with the same id.</summary>
    public static void Add(string uid, string chapterId, ChallengeChapterClaimRequest added) =>
        Store(uid, chapterId, [.. Without(uid, chapterId, added.claimId), added]);

    public static void Remove(string uid, string chapterId, string claimId) =>
        Store(uid, chapterId, Without(uid, chapterId, claimId));

    static List<ChallengeChapterClaimRequest> Without(string uid, string chapterId, string claimId) =>
        Of(uid, chapterId).FindAll(claim => claim.claimId != claimId);

    static void Store(string uid, string chapterId, List<ChallengeChapterClaimRequest> claims)
    {
        // Nobody is signed in.
        if (uid.Length == 0)
            return;
        string key = KeyOf(uid, chapterId);
        if (claims.Count > 0)
        {
            StoredJson.Write(key, new Envelope { request = claims[0], requests = claims });
            return;
        }
        Game.Of<KeyValueStore>().Delete(key);
        Game.Of<KeyValueStore>().Flush();
    }

    static string KeyOf(string uid, string chapterId) =>
        ChallengeChapterProgressService.KeyOf(KeyPrefix, uid, chapterId);

    sealed class Envelope
    {
        /// <summary>The oldest claim. Earlier versions had no list.</summary>
        public ChallengeChapterClaimRequest? request;
        public List<ChallengeChapterClaimRequest> requests = [];
    }
}
