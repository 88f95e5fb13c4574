/*
 * Gives each client that has an interface a typed setter, which hands its argument to Set in the
 * other half of this class. Set registers the client in the current game, where the getter of the
 * same subject looks for it, so later reads return the replacement. After null, the next read of
 * the getter runs its factory again.
 */
namespace OutGame.Backend;

/// <summary>
/// Replaces one of the game's clients, which only tests do here. Null brings the game's own client back.
/// </summary>
public static partial class BackendClients
{
    /// <summary>
    /// The declared type of the parameter decides T in Set, not the class of the object passed. It
    /// must stay the same interface that the getter gives to Get, or the two would work with
    /// different types.
    /// </summary>
    public static void SetWaveMode(IWaveModeBackendClient? client) => Set(client);

    /// <summary>
    /// Not nullable, so the compiler warns a caller who passes null, although Set would accept it
    /// and remove the client.
    /// </summary>
    public static void SetGenericEvent(IGenericEventBackendClient client) => Set(client);

    public static void SetAuth(IBackendAuthClient? client) => Set(client);

    public static void SetAccount(IBackendAccountClient? client) => Set(client);

    public static void SetSave(ISaveBackendClient? client) => Set(client);

    public static void SetCampaign(ICampaignBackendClient client) => Set(client);

    public static void SetWallet(IWalletBackendClient client) => Set(client);

    public static void SetInventory(IInventoryBackendClient? client) => Set(client);

    public static void SetEquipment(IEquipmentBackendClient? client) => Set(client);

    public static void SetStone(IStoneBackendClient? client) => Set(client);

    public static void SetCharacter(ICharacterBackendClient? client) => Set(client);

    public static void SetGacha(IGachaBackendClient client) => Set(client);

    public static void SetBless(IBlessBackendClient? client) => Set(client);

    public static void SetDaily(IDailyBackendClient? client) => Set(client);

    public static void SetQuest(IQuestBackendClient? client) => Set(client);

    public static void SetAchievement(IAchievementBackendClient? client) => Set(client);

    public static void SetHeroDictionary(IHeroDictionaryBackendClient? client) => Set(client);

    public static void SetIap(IIapBackendClient client) => Set(client);

    public static void SetShop(IShopBackendClient? client) => Set(client);

    public static void SetLeaderboard(ILeaderboardBackendClient? client) => Set(client);

    public static void SetProfile(IProfileBackendClient? client) => Set(client);

    public static void SetEventShell(IEventShellBackendClient? client) => Set(client);

    public static void SetBorderBlockade(IBorderBlockadeBackendClient client) => Set(client);

    public static void SetStageBossKills(IStageBossKillBackendClient client) => Set(client);
}
