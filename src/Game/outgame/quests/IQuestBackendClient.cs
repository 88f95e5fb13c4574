namespace OutGame.Backend;

/// <summary>
/// The server's functions for the daily quests. These begin at the player's own midnight, so each request tells his
/// time zone. It is also written into the caller's record.
/// </summary>
public interface IQuestBackendClient
{
    Task<QuestDailyStatusResponse> GetDailyStatusAsync(CancellationToken ct);
    Task<QuestClaimRewardResponse> ClaimRewardAsync(QuestClaimRewardRequest? request, CancellationToken ct);
    Task<QuestClaimAllResponse> ClaimAllAsync(QuestClaimContextRequest? request, CancellationToken ct);
    Task<QuestClaimMilestoneResponse> ClaimMilestoneAsync(QuestClaimContextRequest? request, CancellationToken ct);
    Task<QuestReportResponse> ReportProgressAsync(QuestReportRequest? request, CancellationToken ct);
}
