using Engine;
using OutGame.Backend;

/// <summary>The names that nobody here calls, and others may.</summary>
public sealed partial class WalletManager
{
    /// <summary>
    /// Told with the name of a currency and its new balance, but only by <see cref="NotifyBalanceChanged"/>. The game
    /// itself listens to <see cref="UserCurrencyManager"/>.
    /// </summary>
    public event Action<string, long>? OnBalanceChanged;

    public int MaxSatiety => Purse.MaxSatiety;

    public void NotifyBalanceChanged(string currency, long value) => OnBalanceChanged.Tell(currency, value, "wallet");

    /// <summary>False for an unknown reason. Balances that could not be read stay as they were.</summary>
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

    /// <summary>Changes a currency. False when the server refuses or can't be reached.</summary>
    /// <param name="currency">Exactly as the server names it.</param>
    /// <param name="delta">Below zero it is spent.</param>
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
