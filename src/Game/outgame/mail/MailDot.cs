using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The dot on the mailbox, which shows that a letter can be claimed. It asks for the server's summary first, and reads
/// the letters only if that doesn't tell.
/// </summary>
public sealed class MailDot() : AskedDot(CampPinTarget.Post, delaySeconds: 0.65f)
{
    protected override async Task<bool?> Ask()
    {
        if (AuthRuntimeContext.Uid.Length == 0)
            return null;
        var asked = new StartupBadgeSummaryRequest
        {
            topics = [.. FCMManager.BuildLogicalMailAudienceTopicSnapshot() ?? []],
            appVersion = Application.Version,
        };
        ServerAnswer<StartupBadgeSummaryResponse> summary = await BackendClient.Ask(
            BackendClients.Startup.GetBadgeSummaryAsync(asked, CancellationToken.None)
        );
        bool? isWaiting = summary.Granted?.mailHasClaimable;
        if (isWaiting is null)
        {
            ServerAnswer<List<MailService.MailItem>> inbox = await BackendClient.Ask(
                MailService.GetInboxAsync(forceRefresh: false)
            );
            isWaiting = inbox.Granted?.Exists(static mail => !mail.claimed);
        }
        if (isWaiting == true)
            RetentionTelemetry.ReportReward(
                RtRewardSource.Mail,
                "inbox",
                RtRewardPhase.Available,
                claimableCount: null,
                resourceId: null,
                amount: null,
                nextResetAtMs: null,
                RtAuthority.ServerSnapshot,
                RtDedup.Visit
            );
        return isWaiting;
    }
}
