/*
 * Posts each daily quest call to the server function of its name and returns the typed answer.
 * Before posting, the current UTC offset is written into the request, so callers need not set it
 * and a value they did set is overwritten. Requests are changed in place, and a null request is
 * replaced by an empty one.
 */
namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseQuestBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IQuestBackendClient
{
    static int UtcOffsetMinutes => DailyQuestClientTime.GetUtcOffsetMinutes();

    public Task<QuestDailyStatusResponse> GetDailyStatusAsync(CancellationToken ct) =>
        Post<QuestDailyStatusResponse>(
            "questGetDailyStatus",
            new QuestDailyStatusRequest { clientUtcOffsetMinutes = UtcOffsetMinutes },
            ct
        );

    public Task<QuestClaimRewardResponse> ClaimRewardAsync(QuestClaimRewardRequest? request, CancellationToken ct)
    {
        // The offset needs an object to go into; a request made here carries no quest id or key
        // from the caller.
        request ??= new();
        request.clientUtcOffsetMinutes = UtcOffsetMinutes;
        return Post<QuestClaimRewardResponse>("questClaimReward", request, ct);
    }

    public Task<QuestClaimAllResponse> ClaimAllAsync(QuestClaimContextRequest? request, CancellationToken ct) =>
        Post<QuestClaimAllResponse>("questClaimAll", Here(request), ct);

    public Task<QuestClaimMilestoneResponse> ClaimMilestoneAsync(
        QuestClaimContextRequest? request,
        CancellationToken ct
    ) => Post<QuestClaimMilestoneResponse>("questClaimMilestone", Here(request), ct);

    public Task<QuestReportResponse> ReportProgressAsync(QuestReportRequest? request, CancellationToken ct)
    {
        request ??= new();
        request.clientUtcOffsetMinutes = UtcOffsetMinutes;
        return Post<QuestReportResponse>("questReportProgress", request, ct);
    }

    /// <summary>
    /// Returns the same object it was given, so the key and the progress entries go out unchanged
    /// beside the offset.
    /// </summary>
    static QuestClaimContextRequest Here(QuestClaimContextRequest? request)
    {
        request ??= new();
        request.clientUtcOffsetMinutes = UtcOffsetMinutes;
        return request;
    }
}
