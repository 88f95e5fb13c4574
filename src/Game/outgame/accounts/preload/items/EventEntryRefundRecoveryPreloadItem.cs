namespace OutGame.Boot;

/// <summary>Settles entries that were paid in an earlier start and never played.</summary>
public sealed class EventEntryRefundRecoveryPreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_PrepareMailbox_Info";
    public bool IsRequired => false;

    public async Task RunAsync()
    {
        await OpsProfilePreloadItem.EnsureReleaseChannelResolvedAsync();
        await EventAttemptPendingStore.RetryAbandonedV2RefundsAsync();
    }
}
