using System.Buffers.Text;
using System.Text;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The player's progress in all challenge chapters except the first, whose progress is part of the save. What the
/// server last told is stored on this device, so that it can be shown at once. Claims for rewards are stored too, until
/// the server has paid them.
/// </summary>
public static class ChallengeChapterProgressService
{
    const string KeyPrefix = "challenge.chapter.progress.";

    /// <summary>The server has told the progress of a chapter.</summary>
    public static event Action? Changed
    {
        add => Game.Own<Known>().Changed += value;
        remove => Game.Own<Known>().Changed -= value;
    }

    public static int GetSelectedLevel(string chapterId, int maxLevel)
    {
        ChapterCache cache = GetOrCreateCache(chapterId, maxLevel, 1);
        return Math.Clamp(cache.progress.selectedLevel, 1, cache.maxLevel);
    }

    public static int GetHighestClearedLevel(string chapterId, int maxLevel)
    {
        ChapterCache cache = GetOrCreateCache(chapterId, maxLevel, 1);
        return Math.Clamp(cache.progress.highestClearedLevel, 0, cache.maxLevel);
    }

    /// <summary>0 for none.</summary>
    public static int GetBestFloor(string chapterId, int challengeLevel, int totalFloors)
    {
        ChapterCache cache = GetOrCreateCache(chapterId, 1, totalFloors);
        return Math.Clamp(
            cache.progress.bestFloors?.Find(best => best.challengeLevel == challengeLevel)?.bestFloor1Based ?? 0,
            0,
            cache.totalFloors
        );
    }

    /// <inheritdoc cref="GetBestFloor"/>
    public static int GetClaimedThrough(string chapterId, int challengeLevel, int totalFloors)
    {
        ChapterCache cache = GetOrCreateCache(chapterId, 1, totalFloors);
        return Math.Clamp(
            (cache.progress.checkpointClaims ?? [])
                .Where(claim => claim.challengeLevel == challengeLevel)
                .Select(claim => claim.claimedThroughFloor)
                .DefaultIfEmpty()
                .Max(),
            0,
            cache.totalFloors
        );
    }

    /// <summary>
    /// Sends the claims that aren't paid yet, and then asks the server once how far the account came.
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
    /// <param name="force">Asks in any case, even if the server has told the progress before.</param>
    public static async Task<ChallengeChapterProgressDto> EnsureLoadedAsync(
        string chapterId,
        int maxLevel,
        int totalFloors,
        bool force
    )
    {
        ChapterCache cache = GetOrCreateCache(chapterId, maxLevel, totalFloors);
        string id = NormalizeChapterId(chapterId);
        await Game.Own<Known>().Told.GetAsync(id, Ask, force, CancellationToken.None);
        return cache.progress;

        async Task<ChallengeChapterProgressDto?> Ask() =>
            (
                await BackendClient.Ask(
                    BackendClients.Campaign.GetChallengeChapterProgressAsync(id, CancellationToken.None)
                )
            )
                .Granted
                ?.progress;
    }

    /// <summary>
    /// Stores the claim before it is sent, and until the server has paid it. The answer also tells the progress.
    /// </summary>
    /// <returns>Null without an answer.</returns>
    public static async Task<ChallengeChapterClaimResponse?> ClaimAsync(ChallengeChapterClaimRequest request)
    {
        if (
            NormalizeChapterId(request.chapterId) is not { Length: > 0 } id
            || string.IsNullOrWhiteSpace(request.claimId)
        )
            return null;
        string uid = AuthRuntimeContext.Uid;
        request.chapterId = id;
        ChallengeClaims.Add(uid, id, request);
        // Without an answer, the next visit claims the reward again with the same id.
        ServerAnswer<ChallengeChapterClaimResponse> said = await BackendClient.Ask(
            BackendClients.Campaign.ClaimChallengeChapterRewardAsync(request, CancellationToken.None)
        );
        if (said.Granted is not { } answer)
            return said.Said;
        ChallengeClaims.Remove(uid, id, request.claimId);
        Game.Own<Known>().Told.Update(answer.progress, id);
        if (answer.grantedRewards is { Count: > 0 })
            UserCurrencyManager.Instance.SyncBalancesAsync(silent: true).Watch("reading the purse");
        return answer;
    }

    /// <summary>Sends the claims of all chapters that aren't paid yet.</summary>
    public static async Task ClaimUnpaidAsync()
    {
        foreach (ChallengeChapterDefinition chapter in StageManager.Instance.challengeChapterDefinitions)
            await RetryPendingClaimAsync(chapter.chapterId);
    }

    /// <summary>Sends the chapter's claims that aren't paid yet, the oldest first.</summary>
    /// <returns>The last answer.</returns>
    public static async Task<ChallengeChapterClaimResponse?> RetryPendingClaimAsync(string chapterId)
    {
        ChallengeChapterClaimResponse? answer = null;
        if (NormalizeChapterId(chapterId) is { Length: > 0 } id)
            foreach (ChallengeChapterClaimRequest claim in ChallengeClaims.Of(AuthRuntimeContext.Uid, id))
                answer = await ClaimAsync(claim);
        return answer;
    }

    /// <summary>The key under which the device keeps something of an account about a chapter.</summary>
    internal static string KeyOf(string prefix, string uid, string id) =>
        $"{prefix}{uid}.{Base64Url.EncodeToString(Encoding.UTF8.GetBytes(id))}";

    static void Apply(ChallengeChapterProgressDto? progress)
    {
        if (progress is null || NormalizeChapterId(progress.chapterId) is not { Length: > 0 } id)
            return;
        progress.chapterId = id;
        progress.bestFloors ??= [];
        progress.checkpointClaims ??= [];
        int floors = progress
            .bestFloors.Select(best => best.bestFloor1Based)
            .Concat(progress.checkpointClaims.Select(claim => claim.claimedThroughFloor))
            .DefaultIfEmpty()
            .Max();
        ChapterCache cache = GetOrCreateCache(
            id,
            Math.Max(progress.selectedLevel, progress.highestClearedLevel),
            floors
        );
        progress.selectedLevel = Math.Max(1, progress.selectedLevel);
        progress.highestClearedLevel = Math.Max(0, progress.highestClearedLevel);
        cache.progress = progress;
        if (AuthRuntimeContext.Uid is { Length: > 0 } uid)
            StoredJson.Write(KeyOf(KeyPrefix, uid, id), progress);
        Game.Own<Known>().Tell();
    }

    /// <summary>
    /// The counts that callers pass limit what is shown. The highest ones are remembered, since some callers know only
    /// one of them.
    /// </summary>
    static ChapterCache GetOrCreateCache(string chapterId, int maxLevel, int totalFloors)
    {
        EnsureAccountScope();
        string id = NormalizeChapterId(chapterId);
        if (id.Length == 0)
            throw new ArgumentException("The first challenge chapter has no progress here.", nameof(chapterId));
        Dictionary<string, ChapterCache> caches = Game.Own<Known>().Caches;
        if (!caches.TryGetValue(id, out ChapterCache? cache))
        {
            cache = new(ReadKept(id));
            caches[id] = cache;
        }
        cache.maxLevel = Math.Max(cache.maxLevel, maxLevel);
        cache.totalFloors = Math.Max(cache.totalFloors, totalFloors);
        return cache;
    }

    static void EnsureAccountScope()
    {
        Known known = Game.Own<Known>();
        if (known.Uid == AuthRuntimeContext.Uid)
            return;
        known.Uid = AuthRuntimeContext.Uid;
        known.Caches.Clear();
    }

    /// <summary>Empty for the first chapter.</summary>
    static string NormalizeChapterId(string chapterId) =>
        ChallengeChapterRuntime.IsAdditionalChapterId(chapterId) ? chapterId.Trim() : "";

    static ChallengeChapterProgressDto ReadKept(string id) =>
        StoredJson.Read<ChallengeChapterProgressDto>(KeyOf(KeyPrefix, AuthRuntimeContext.Uid, id)) is { } kept
        && kept.chapterId == id
            ? kept
            : new()
            {
                chapterId = id,
                bestFloors = [],
                checkpointClaims = [],
            };

    sealed class ChapterCache(ChallengeChapterProgressDto known)
    {
        public int maxLevel = 1,
            totalFloors = 1;
        public ChallengeChapterProgressDto progress = known;
    }

    sealed class Known
    {
        public string Uid = "";
        public Dictionary<string, ChapterCache> Caches { get; } = new(StringComparer.Ordinal);

        /// <summary>Has an answer for each chapter.</summary>
        public ReadCache<ChallengeChapterProgressDto?> Told { get; } = new(TimeSpan.MaxValue) { TakeOver = Apply };

        public event Action? Changed;

        public void Tell() => Changed.Tell("campaign");
    }
}
