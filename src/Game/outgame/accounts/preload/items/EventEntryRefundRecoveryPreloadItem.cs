namespace OutGame.Boot;

/// <summary>Settles entries that were paid in an earlier start and never played.</summary>
public sealed class EventEntryRefundRecoveryPreloadItem : CampPreloadItem
{
    public override async Task RunAsync()
    {
        await OpsProfilePreloadItem.EnsureReleaseChannelResolvedAsync();
        await EventAttemptPendingStore.RetryAbandonedV2RefundsAsync();
    }
}
