using Engine;

namespace OutGame.Backend;

/// <summary>
/// What follows when the server will never learn of a change: what it had changed here isn't so there, and is read
/// anew.
/// </summary>
static class RefusedCalls
{
    public static async Task SettleDeadLetterAsync(QueueItem item, CancellationToken ct)
    {
        switch (item.type)
        {
            case QueueItemType.WalletMutateCurrency:
                if (UserCurrencyManager.InstanceOrNone is { } currencies)
                    await currencies.SyncBalancesAsync(silent: true);
                break;
            case QueueItemType.WalletSpendSatiety or QueueItemType.WalletAddSatiety:
                if (UserCurrencyManager.InstanceOrNone is { } satiety)
                    await satiety.RefreshSatietyFromCloudAsync(showLoading: false);
                break;
            case QueueItemType.WalletSpendKey or QueueItemType.WalletAddKey:
                if (UserCurrencyManager.InstanceOrNone is { } keys)
                    await keys.RefreshKeysFromCloudAsync(showLoading: false);
                break;
            case QueueItemType.InventoryGrantItems:
                if (PersistentItemManager.InstanceOrNone is { } items)
                    await items.SyncInventoryAsync(forceRefresh: true);
                break;
            case QueueItemType.WalletMutatePersistentCurrency:
                await KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true);
                break;
            case QueueItemType.AstraUpgradeStat:
                AstraManager.InstanceOrNone?.SyncFromServerInBackground("queue_rejected");
                break;
            case QueueItemType.StoneHiddenMineSpendPickaxe or QueueItemType.StoneHiddenMineClearFloor:
                await HiddenMineLocalState.SyncFromServerAsync();
                break;
            case QueueItemType.RunSubmitSessionReport:
                RunCalls.ForgetReport(item);
                break;
            case QueueItemType.RunConfirmClear or QueueItemType.RunRecordDeath or QueueItemType.CampaignRecordDeath:
                RunCalls.Recover().Watch("reading what counts");
                break;
            case QueueItemType.ShopExecuteExchange:
                ExchangePendingOverlay.OnExchangeDeadLettered(item);
                break;
            default:
                if (DurableOutboundQueue.IsClaimType(item.type))
                    ClaimPendingOverlay.OnClaimDeadLettered(item);
                break;
        }
    }

    public static Task HandleRejectedWalletSpendSatietyAsync(QueueItem item, CancellationToken ct) =>
        RunPayment.TakeBack(item);
}
