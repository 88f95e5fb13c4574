using Engine;
using OutGame.Backend;

/// <summary>Members that nothing in the game uses, but other code may.</summary>
public sealed partial class WalletManager
{
    /// <summary>
    /// Gives the name of a currency and its new balance. Only <see cref="NotifyBalanceChanged"/> raises it; the game
    /// itself uses the events of <see cref="UserCurrencyManager"/>.
    /// </summary>
    public event Action<string, long>? OnBalanceChanged;

    public int MaxSatiety => Purse.MaxSatiety;

    /// <summary>Makes the wallet if there is none yet.</summary>
    public static void EnsureRuntimeInstance()
    {
        if (!HasInstance)
            new SceneObject(nameof(WalletManager)).Add(new WalletManager());
    }

    public void NotifyBalanceChanged(string currency, long value) => OnBalanceChanged.Tell(currency, value, "wallet");

    /// <summary>Reads the balances that may have changed. False only if the reason is unknown.</summary>
    public async Task<bool> RefreshAsync(WalletRefreshReason reason)
    {
        switch (reason)
        {
            case WalletRefreshReason.BootPreload or WalletRefreshReason.AccountChanged:
                await Task.WhenAll(
                    Purse.SyncBalancesAsync(silent: true),
                    Purse.RefreshSatietyFromCloudAsync(showLoading: false),
                    Purse.RefreshKeysFromCloudAsync(showLoading: false)
                );
                return true;
            case WalletRefreshReason.SatietyRegenExpired:
                await Purse.RefreshSatietyFromCloudAsync(showLoading: false);
                return true;
            case >= WalletRefreshReason.PostMutationReconcile and <= WalletRefreshReason.DebugTool:
                await Purse.SyncBalancesAsync(silent: true);
                return true;
            default:
                Log.Warning($"[wallet] there is no reason {reason} to read the purse");
                return false;
        }
    }

    /// <summary>Changes a currency. False if the server refuses or can't be reached.</summary>
    /// <param name="currency">The server's exact name of the currency.</param>
    /// <param name="delta">Negative to spend it.</param>
    public Task<bool> RequestModifyAsync(string currency, int delta, string? reason, string? idempotencyKey)
    {
        if (RewardSettlement.ResolveWalletCurrency(currency) == currency)
            return Purse.Currencies.Change(
                currency,
                delta,
                reason ?? nameof(WalletManager),
                showLoading: false,
                idempotencyKey
            );
        Log.Warning($"[wallet] {currency} can't be changed by {delta}");
        return Task.FromResult(false);
    }
}
