using Engine;
using OutGame.Backend;

/// <summary>
/// A simple view of the purse for others who build on this game, which itself uses <see cref="UserCurrencyManager"/>.
/// </summary>
public sealed class WalletManager : Singleton<WalletManager>
{
    static ServerAuthorityData Server => SaveLoadDataManager.Instance.Server;
    static UserCurrencyManager Purse => UserCurrencyManager.Instance;

    public int StarGem => Server.starGem;
    public int Satiety => Server.satiety;
    public int GoldenKey => Server.goldenKey;
    public int DimensionKey => Server.dimensionKey;
    public int RootKey => Server.rootKey;
    public int StarSeed => Server.starSeed;
    public int Grindstone => Server.grindstone;
    public int PhantasmStone => Server.phantasmStone;
    public int CrystalStone => Server.crystalStones;
    public int CrystalFragment => Server.crystalFragments;
    public int MaxSatiety => Purse.Stamina.Most;

    /// <summary>
    /// Gives the name of a currency and its new balance. Only <see cref="NotifyBalanceChanged"/> raises it.
    /// </summary>
    public event Action<string, long>? OnBalanceChanged;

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
                await Task.WhenAll(Purse.Currencies.Read(), Purse.Stamina.Read(), Purse.Keys.Read());
                return true;
            case WalletRefreshReason.SatietyRegenExpired:
                await Purse.Stamina.Read();
                return true;
            case >= WalletRefreshReason.PostMutationReconcile and <= WalletRefreshReason.DebugTool:
                await Purse.Currencies.Read();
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
        if (AccountItems.Find(currency, ItemPlace.Wallet) is { } known && known.Name == currency)
            return Purse.Currencies.Change(known.Item, delta, reason ?? nameof(WalletManager), idempotencyKey);
        Log.Warning($"[wallet] {currency} can't be changed by {delta}");
        return Task.FromResult(false);
    }
}
