namespace OutGame.Backend;

/// <summary>
/// The quests of the day. They begin at the player's own midnight, so each request tells his time zone, also in the
/// caller's record.
/// </summary>
public interface IQuestBackendClient
{
    Task<QuestDailyStatusResponse> GetDailyStatusAsync(CancellationToken ct);
    Task<QuestClaimRewardResponse> ClaimRewardAsync(QuestClaimRewardRequest? request, CancellationToken ct);
    Task<QuestClaimAllResponse> ClaimAllAsync(QuestClaimContextRequest? request, CancellationToken ct);
    Task<QuestClaimMilestoneResponse> ClaimMilestoneAsync(QuestClaimContextRequest? request, CancellationToken ct);
    Task<QuestReportResponse> ReportProgressAsync(QuestReportRequest? request, CancellationToken ct);
}
