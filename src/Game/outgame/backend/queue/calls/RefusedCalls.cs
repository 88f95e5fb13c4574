/*
 * Chooses by item type how the device catches up after an item was given up. Most cases read the
 * balance, inventory or state in question from the server again. A session report is only
 * acknowledged locally, the end of a run is disowned with the item's last error, and exchanges and
 * claims go to their pending overlays.
 */
using Engine;

namespace OutGame.Backend;

/// <summary>
/// Called when an item was given up, so that the server will never learn of a change. What the game shows is wrong
/// then, and is read again from the server.
/// </summary>
static class RefusedCalls
{
    public static async Task Settle(QueueItem item)
    {
        switch (item.type)
        {
            case QueueItemType.WalletMutateCurrency:
                await UserCurrencyManager.Instance.SyncBalancesAsync(silent: true);
                break;
            case QueueItemType.WalletSpendSatiety or QueueItemType.WalletAddSatiety:
                await UserCurrencyManager.Instance.RefreshSatietyFromCloudAsync(showLoading: false);
                break;
            case QueueItemType.WalletSpendKey or QueueItemType.WalletAddKey:
                await UserCurrencyManager.Instance.RefreshKeysFromCloudAsync(showLoading: false);
                break;
            case QueueItemType.InventoryGrantItems:
                await PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);
                break;
            case QueueItemType.WalletMutatePersistentCurrency:
                await KarmaManager.TrySyncPersistentAuthorityFromFirebaseAsync(save: true);
                break;
            // Only started here, not awaited, so Settle can finish before the new state has
            // arrived.
            case QueueItemType.AstraUpgradeStat:
                AstraManager.Instance.SyncFromServerInBackground("queue_rejected");
                break;
            case QueueItemType.StoneHiddenMineSpendPickaxe or QueueItemType.StoneHiddenMineClearFloor:
                await HiddenMineLocalState.SyncFromServerAsync();
                break;
            case QueueItemType.RunSubmitSessionReport:
                RunCalls.ForgetReport(item);
                break;
            // An unreadable payload has no run id. The empty string then goes to Disown, which
            // still replaces the local counts by the server's.
            case QueueItemType.RunConfirmClear or QueueItemType.RunRecordDeath or QueueItemType.CampaignRecordDeath:
                RunEndCalls.Disown(RunCalls.RunOf(item) ?? "", item.lastError);
                break;
            case QueueItemType.ShopExecuteExchange:
                ExchangePendingOverlay.OnExchangeDeadLettered(item);
                break;
            // A type that has no case and is no claim, such as RunRecordClear, needs nothing here.
            default:
                if (DurableOutboundQueue.IsClaimType(item.type))
                    ClaimPendingOverlay.OnClaimDeadLettered(item);
                break;
        }
    }
}
