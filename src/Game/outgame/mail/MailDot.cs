using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>A letter has something to take.</summary>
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
        bool? isWaiting = (
            await BackendClient.Ask(BackendClients.Startup.GetBadgeSummaryAsync(asked, CancellationToken.None))
        )
            .Granted
            ?.mailHasClaimable
            ?? (await BackendClient.Ask(MailService.GetInboxAsync(forceRefresh: false))).Granted?.Exists(static mail =>
                !mail.claimed
            );
        if (isWaiting == true)
            RetentionTelemetry.ReportReward(
                RtRewardSource.Mail,
                "inbox",
                RtRewardPhase.Available,
                null,
                null,
                null,
                null,
                RtAuthority.ServerSnapshot,
                RtDedup.Visit
            );
        return isWaiting;
    }
}
