namespace OutGame.Backend;

/// <summary>
/// The server's functions for the daily quests. The server's day counts for them, as <see cref="DailyQuestClientTime"/>
/// knows it. Each request also tells the time zone of the device, which is written into the caller's record.
/// </summary>
public interface IQuestBackendClient
{
    Task<QuestDailyStatusResponse> GetDailyStatusAsync(CancellationToken ct);
    Task<QuestClaimRewardResponse> ClaimRewardAsync(QuestClaimRewardRequest? request, CancellationToken ct);
    Task<QuestClaimAllResponse> ClaimAllAsync(QuestClaimContextRequest? request, CancellationToken ct);
    Task<QuestClaimMilestoneResponse> ClaimMilestoneAsync(QuestClaimContextRequest? request, CancellationToken ct);
    Task<QuestReportResponse> ReportProgressAsync(QuestReportRequest? request, CancellationToken ct);
}
