using System.Buffers.Text;
using System.Text;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// How far the player came in all challenge chapters except the first, whose progress is part of the save, and the
/// claims for their rewards. Those that aren't paid yet are sent again at each start, and whenever a screen asks for
/// the progress.
/// </summary>
public static class ChallengeChapterProgressService
{
    const string KeyPrefix = "challenge.chapter.progress.";

    /// <inheritdoc cref="ToldChapters{T}.Changed"/>
    public static event Action? Changed
    {
        add => Chapters.Changed += value;
        remove => Chapters.Changed -= value;
    }

    internal static ToldChapters<ChallengeChapterProgressDto> Chapters => Game.Own<Known>();

    static ChallengeClaims Claims => Game.Own<ChallengeClaims>();

    /// <summary>The highest level that is open.</summary>
    /// <param name="maxLevel">Changes nothing: the server opens no level that isn't there.</param>
    public static int GetSelectedLevel(string chapterId, int maxLevel) => Math.Max(1, Of(chapterId).selectedLevel);

    /// <summary>0 for none.</summary>
    /// <inheritdoc cref="GetSelectedLevel"/>
    public static int GetHighestClearedLevel(string chapterId, int maxLevel) => Of(chapterId).highestClearedLevel;

    /// <summary>0 for none.</summary>
    /// <param name="totalFloors">Changes nothing: the server tells no floor that isn't there.</param>
    public static int GetBestFloor(string chapterId, int challengeLevel, int totalFloors) =>
        Of(chapterId).bestFloors?.Find(best => best.challengeLevel == challengeLevel)?.bestFloor1Based ?? 0;

    /// <summary>The highest checkpoint whose reward was paid.</summary>
    /// <inheritdoc cref="GetBestFloor"/>
    public static int GetClaimedThrough(string chapterId, int challengeLevel, int totalFloors) =>
        (Of(chapterId).checkpointClaims ?? [])
            .Where(claim => claim.challengeLevel == challengeLevel)
            .Select(static claim => claim.claimedThroughFloor)
            .DefaultIfEmpty()
            .Max();

    /// <summary>
    /// Sends the claims that aren't paid yet, and then asks how far the player came, unless that is known.
    /// </summary>
    public static async Task ReadAsync(ChallengeChapterDefinition chapter)
    {
        await RetryPendingClaimAsync(chapter.chapterId);
        await EnsureLoadedAsync(chapter.chapterId, chapter.MaxChallengeLevel, chapter.TotalFloors, force: false);
    }

    /// <summary>
    /// Asks the server once, and gives what is stored when it can't be reached. Calls at the same time share one
    /// request.
    /// </summary>
    /// <param name="maxLevel">Changes nothing, like <paramref name="totalFloors"/>.</param>
    /// <param name="force">Asks in any case, even if the server has told the progress before.</param>
    public static async Task<ChallengeChapterProgressDto> EnsureLoadedAsync(
        string chapterId,
        int maxLevel,
        int totalFloors,
        bool force
    )
    {
        await Chapters.Read(Need(chapterId), force);
        return Of(chapterId);
    }

    /// <summary>Claims what was reached in a run. Without an answer it is claimed again later.</summary>
    /// <returns>Null without an answer.</returns>
    public static async Task<ChallengeChapterClaimResponse?> ClaimAsync(ChallengeChapterClaimRequest request)
    {
        if (Normalize(request.chapterId) is not { } id || string.IsNullOrWhiteSpace(request.claimId))
            return null;
        request.chapterId = id;
        return await Claims.Claim(id, request);
    }

    /// <summary>Keeps what a run has reached, and claims it if that run never ends in the usual way.</summary>
    internal static void Keep(ChallengeChapterClaimRequest reached) => Claims.Keep(reached.chapterId, reached);

    /// <summary>Sends the claims of all chapters that aren't paid yet.</summary>
    public static async Task ClaimUnpaidAsync()
    {
        foreach (ChallengeChapterDefinition chapter in StageManager.Instance.challengeChapterDefinitions)
            await RetryPendingClaimAsync(chapter.chapterId);
    }

    /// <summary>Sends the chapter's claims that aren't paid yet, the oldest first.</summary>
    /// <returns>The last answer.</returns>
    public static async Task<ChallengeChapterClaimResponse?> RetryPendingClaimAsync(string chapterId) =>
        Normalize(chapterId) is { } id ? await Claims.ClaimAgain(id) : null;

    /// <summary>The key under which the device keeps something of an account about a chapter.</summary>
    internal static string KeyOf(string prefix, string uid, string id) =>
        $"{prefix}{uid}.{Base64Url.EncodeToString(Encoding.UTF8.GetBytes(id))}";

    static ChallengeChapterProgressDto Of(string chapterId)
    {
        string id = Need(chapterId);
        return Chapters.Find(id) ?? new() { chapterId = id };
    }

    static string Need(string chapterId) =>
        Normalize(chapterId)
        ?? throw new ArgumentException("The first challenge chapter has no progress here.", nameof(chapterId));

    /// <summary>Null for the first chapter.</summary>
    static string? Normalize(string chapterId) =>
        ChallengeChapterRuntime.IsAdditionalChapterId(chapterId) ? chapterId.Trim() : null;

    sealed class Known : ToldChapters<ChallengeChapterProgressDto>
    {
        protected override async Task<ChallengeChapterProgressDto?> Ask(string id) =>
            (
                await BackendClient.Ask(
                    BackendClients.Campaign.GetChallengeChapterProgressAsync(id, CancellationToken.None)
                )
            )
                .Granted
                ?.progress;

        protected override string IdOf(ChallengeChapterProgressDto progress) => progress.chapterId;

        protected override string KeyOf(string uid, string id) =>
            ChallengeChapterProgressService.KeyOf(KeyPrefix, uid, id);
    }
}
