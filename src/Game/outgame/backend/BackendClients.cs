using Engine;

namespace OutGame.Backend;

/// <summary>Where the game finds whom to ask about a subject. Each is made when it is first needed.</summary>
public static class BackendClients
{
    public static IBackendAuthClient Auth => Get<IBackendAuthClient>(static () => new FirebaseBackendAuthClient());
    public static IBackendAccountClient Account => Get<IBackendAccountClient>(static () => new FirebaseBackendAccountClient());
    public static ISaveBackendClient Save => Get<ISaveBackendClient>(static () => new FirebaseSaveBackendClient());
    public static ICampaignBackendClient Campaign => Get<ICampaignBackendClient>(static () => new FirebaseCampaignBackendClient());
    public static IWalletBackendClient Wallet => Get<IWalletBackendClient>(static () => new FirebaseWalletBackendClient());
    public static IInventoryBackendClient Inventory => Get<IInventoryBackendClient>(static () => new FirebaseInventoryBackendClient());
    public static IEquipmentBackendClient Equipment => Get<IEquipmentBackendClient>(static () => new FirebaseEquipmentBackendClient());
    public static ICharacterBackendClient Character => Get<ICharacterBackendClient>(static () => new FirebaseCharacterBackendClient());
    public static IShopBackendClient Shop => Get<IShopBackendClient>(static () => new FirebaseShopBackendClient());
    public static IWaveModeBackendClient WaveMode => Get<IWaveModeBackendClient>(static () => new FirebaseWaveModeBackendClient());
    public static IStageBossKillBackendClient StageBossKills => Get<IStageBossKillBackendClient>(static () => new FirebaseStageBossKillBackendClient());
    public static FirebaseStartupBackendClient Startup => Get(static () => new FirebaseStartupBackendClient());

    public static void SetAuth(IBackendAuthClient? client) => Set(client);
    public static void SetAccount(IBackendAccountClient? client) => Set(client);
    public static void SetSave(ISaveBackendClient? client) => Set(client);
    public static void SetCampaign(ICampaignBackendClient? client) => Set(client);
    public static void SetWallet(IWalletBackendClient? client) => Set(client);
    public static void SetInventory(IInventoryBackendClient? client) => Set(client);
    public static void SetEquipment(IEquipmentBackendClient? client) => Set(client);
    public static void SetCharacter(ICharacterBackendClient? client) => Set(client);
    public static void SetShop(IShopBackendClient? client) => Set(client);
    public static void SetWaveMode(IWaveModeBackendClient? client) => Set(client);
    public static void SetStageBossKills(IStageBossKillBackendClient? client) => Set(client);

    /// <summary>Another account plays from now on.</summary>
    public static void ResetAccountScopedReadCaches()
    {
        (Game.Find<IBackendAuthClient>() as FirebaseBackendAuthClient)?.InvalidateOpsProfileCache();
        (Game.Find<ICharacterBackendClient>() as FirebaseCharacterBackendClient)?.InvalidateAuthorityCache();
        (Game.Find<IWalletBackendClient>() as FirebaseWalletBackendClient)?.InvalidateAllReadCaches();
        (Game.Find<IInventoryBackendClient>() as FirebaseInventoryBackendClient)?.InvalidateReadCache();
        (Game.Find<IShopBackendClient>() as FirebaseShopBackendClient)?.InvalidateExchangeShopConfigCache();
    }

    internal static T Get<T>(Func<T> make) where T : class
    {
        if (Game.Find<T>() is { } known) return known;
        T made = make();
        Game.Current.Add(made);
        return made;
    }

    internal static void Set<T>(T? client) where T : class
    {
        if (client is not null) Game.Current.Add(client);
        else if (Game.Find<T>() is { } known) Game.Current.Remove(known);
    }
}
