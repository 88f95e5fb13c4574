using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;
using static DailyService;

/// <summary>
/// Which gifts count as taken. One does from the player's press on, before the server has heard of it, so whoever shows
/// a season asks here.
/// </summary>
sealed class TakenGifts : IForgetsAnswers
{
    /// <summary>
    /// What was paid since the game began. It has the days, since an answer may come after midnight, when the next gift
    /// can be taken.
    /// </summary>
    readonly HashSet<(string Day, string Season)> _paid = [];

    /// <summary>The seasons whose gift is being claimed right now.</summary>
    readonly HashSet<string> _underWay = [];

    /// <summary>By the keys of their claims, those who wait for an answer to one.</summary>
    readonly Dictionary<string, TaskCompletionSource<ClaimDailyResponse>> _awaited = [];

    /// <summary>A gift was paid.</summary>
    public event Action? Changed;

    public bool IsPaidToday(string season) => _paid.Contains(KeyOf(season, DailyResetPolicy.DayKey()));

    /// <param name="day">The day on which the player has taken it.</param>
    /// <param name="now">How the season stands since. Null when the server didn't tell, or has refused.</param>
    public void MarkPaid(string season, string day, DailyStatusAfterClaimFb? now = null)
    {
        _paid.Add(KeyOf(season, day));
        // The camp would open the board by itself with the gift that was taken, so it gets the next one, or none.
        PreloadSessionCache.Instance.DailyGifts?.RemoveAll(gift =>
        {
            if (ResolveSeasonIdForApi(gift.seasonId) != ResolveSeasonIdForApi(season))
                return false;
            if (now is not { canClaimToday: true })
                return true;
            (gift.currentDay, gift.claimedIndices) = (now.currentDay, [.. now.claimedIndices]);
            return false;
        });
        Changed.Tell("gifts");
    }

    /// <summary>Called when the player has pressed, until <see cref="EndClaim"/>.</summary>
    public void BeginClaim(string season) => _underWay.Add(season);

    public void EndClaim(string season) => _underWay.Remove(season);

    /// <summary>
    /// The answer that the queue gets to a claim. It may come first, or alone if that to <see cref="GiftClaim"/> is
    /// lost.
    /// </summary>
    public Task<ClaimDailyResponse> AwaitQueue(string key) =>
        (_awaited[key] = new(TaskCreationOptions.RunContinuationsAsynchronously)).Task;

    /// <summary>Called when the queue has got an answer.</summary>
    public void Answer(string key, ClaimDailyResponse answer)
    {
        if (_awaited.Remove(key, out TaskCompletionSource<ClaimDailyResponse>? waiting))
            waiting.SetResult(answer);
    }

    /// <summary>The season as the player should see it, in which today's gift may be taken already.</summary>
    public DailyGiftStatus AddTo(DailyGiftStatus told)
    {
        bool isTaken =
            IsPaidToday(told.seasonId)
            || _underWay.Contains(told.seasonId)
            // Its answer was lost, perhaps before the game was started.
            || DailyGiftMessage.IsWaiting(told.seasonId, told.currentDay);
        if (!told.canClaimToday || !isTaken)
            return told;
        DailyGiftStatus shown = told.Copy();
        shown.canClaimToday = false;
        shown.claimedIndices.Add(shown.currentDay);
        shown.currentDay++;
        return shown;
    }

    public void ForgetAnswers() => _paid.Clear();

    static (string Day, string Season) KeyOf(string season, string day) =>
        (day, ResolveSeasonIdForApi(season).ToLowerInvariant());
}
