namespace OutGame.Boot;

/// <summary>Entries that were paid in an earlier start and never played.</summary>
public sealed class EventEntryRefundRecoveryPreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_PrepareMailbox_Info";
    public bool IsRequired => false;

    public async Task RunAsync()
    {
        await OpsProfilePreloadItem.EnsureReleaseChannelResolvedAsync();
        // What is given back must not be overwritten by what the purse was asked before.
        if (UserCurrencyManager.InstanceOrNone?.InitialSyncTask is { } purse) await purse;
        await EventAttemptPendingStore.RetryAbandonedV2RefundsAsync();
    }
}
