/*
 * Hands out one shared client per subject, kept in the current game rather than in static fields.
 * A getter passes a type and a factory to Get, and the factory runs only while the game holds
 * nothing of that type. Set adds or removes a client, and later reads see the change because the
 * getters keep no copy. Clearing the caches after a reward goes through Known instead of the
 * getters, so it doesn't create a client merely to empty it.
 */
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>
/// Holds the clients for the server's functions, one for each subject. Each is made when it is first needed. Those that
/// others may replace by their own have an interface.
/// </summary>
public static partial class BackendClients
{
    /// <summary>
    /// The type argument is written out because the lambda alone would make T the Firebase class,
    /// and a client set under the interface would then be sought under another type. The static
    /// lambda captures nothing, so reading the property creates no closure.
    /// </summary>
    public static IWaveModeBackendClient WaveMode =>
        Get<IWaveModeBackendClient>(static () => new FirebaseWaveModeBackendClient());
    public static IGenericEventBackendClient GenericEvent =>
        Get<IGenericEventBackendClient>(static () => new FirebaseGenericEventBackendClient());
    public static IBackendAuthClient Auth => Get<IBackendAuthClient>(static () => new FirebaseBackendAuthClient());
    public static IBackendAccountClient Account =>
        Get<IBackendAccountClient>(static () => new FirebaseBackendAccountClient());
    public static ISaveBackendClient Save => Get<ISaveBackendClient>(static () => new FirebaseSaveBackendClient());
    public static ICampaignBackendClient Campaign =>
        Get<ICampaignBackendClient>(static () => new FirebaseCampaignBackendClient());
    public static IWalletBackendClient Wallet =>
        Get<IWalletBackendClient>(static () => new FirebaseWalletBackendClient());
    public static IInventoryBackendClient Inventory =>
        Get<IInventoryBackendClient>(static () => new FirebaseInventoryBackendClient());
    public static IEquipmentBackendClient Equipment =>
        Get<IEquipmentBackendClient>(static () => new FirebaseEquipmentBackendClient());
    public static IStoneBackendClient Stone => Get<IStoneBackendClient>(static () => new FirebaseStoneBackendClient());
    public static ICharacterBackendClient Character =>
        Get<ICharacterBackendClient>(static () => new FirebaseCharacterBackendClient());
    public static IGachaBackendClient Gacha => Get<IGachaBackendClient>(static () => new FirebaseGachaBackendClient());
    public static IBlessBackendClient Bless => Get<IBlessBackendClient>(static () => new FirebaseBlessBackendClient());
    public static IDailyBackendClient Daily => Get<IDailyBackendClient>(static () => new FirebaseDailyBackendClient());
    public static IQuestBackendClient Quest => Get<IQuestBackendClient>(static () => new FirebaseQuestBackendClient());
    public static IAchievementBackendClient Achievement =>
        Get<IAchievementBackendClient>(static () => new FirebaseAchievementBackendClient());
    public static IHeroDictionaryBackendClient HeroDictionary =>
        Get<IHeroDictionaryBackendClient>(static () => new FirebaseHeroDictionaryBackendClient());
    public static IIapBackendClient Iap => Get<IIapBackendClient>(static () => new FirebaseIapBackendClient());
    public static IShopBackendClient Shop => Get<IShopBackendClient>(static () => new FirebaseShopBackendClient());
    public static ILeaderboardBackendClient Leaderboard =>
        Get<ILeaderboardBackendClient>(static () => new FirebaseLeaderboardBackendClient());
    public static IProfileBackendClient Profile =>
        Get<IProfileBackendClient>(static () => new FirebaseProfileBackendClient());
    public static IEventShellBackendClient EventShell =>
        Get<IEventShellBackendClient>(static () => new FirebaseEventShellBackendClient());
    public static IBorderBlockadeBackendClient BorderBlockade =>
        Get<IBorderBlockadeBackendClient>(static () => new FirebaseBorderBlockadeBackendClient());
    /// <summary>
    /// T is inferred from the lambda here, so this client is looked up by its concrete class, and
    /// callers get that class with no interface between. The same holds for the other getters that
    /// give Get no type argument.
    /// </summary>
    public static FirebaseMailBackendClient Mail => Get(static () => new FirebaseMailBackendClient());
    public static FirebaseNoticeBackendClient Notice => Get(static () => new FirebaseNoticeBackendClient());
    public static FirebasePassBackendClient Pass => Get(static () => new FirebasePassBackendClient());
    public static FirebaseAstraBackendClient Astra => Get(static () => new FirebaseAstraBackendClient());
    public static FirebaseMembershipBackendClient Membership => Get(static () => new FirebaseMembershipBackendClient());
    public static FirebaseSweepTicketEconomyBackendClient SweepTicket =>
        Get(static () => new FirebaseSweepTicketEconomyBackendClient());
    public static StoreBackendClient Store => Get(static () => new StoreBackendClient());
    public static FirebasePushBackendClient Push => Get(static () => new FirebasePushBackendClient());
    public static FirebaseStartupBackendClient Startup => Get(static () => new FirebaseStartupBackendClient());
    /// <summary>
    /// Looked up by its interface again, because SetStageBossKills can replace it.
    /// </summary>
    public static IStageBossKillBackendClient StageBossKills =>
        Get<IStageBossKillBackendClient>(static () => new FirebaseStageBossKillBackendClient());

    /// <summary>
    /// Leaves the forgetting to the coordinator and offers no choice of subject, whereas the method
    /// below clears only what a reward has touched.
    /// </summary>
    public static void ResetAccountScopedReadCaches() => AccountScopedCacheCoordinator.ForgetAnswers();

    /// <summary>Forgets answers that are out of date because the server has just given the player something.</summary>
    public static void InvalidateRewardAuthorityReadCaches(bool wallet, bool character, bool inventory)
    {
        // Known gives null if this client isn't made yet or if the registered one is not of the
        // Firebase class, and the call is then skipped. A replacement therefore has to look after
        // any answers it keeps itself.
        if (character)
            Known<ICharacterBackendClient, FirebaseCharacterBackendClient>()?.InvalidateAuthorityCache();
        // The flags are independent: with wallet and inventory true and character false, two
        // caches are cleared and the character's answers stay.
        if (wallet)
            Known<IWalletBackendClient, FirebaseWalletBackendClient>()?.InvalidateAllReadCaches();
        if (inventory)
            Known<IInventoryBackendClient, FirebaseInventoryBackendClient>()?.InvalidateReadCache();
    }

    /// <summary>
    /// A client registered through Set before the first read is found here, so the factory doesn't
    /// run and the Firebase client isn't made.
    /// </summary>
    internal static T Get<T>(Func<T> make)
        where T : class => Game.Own(make);

    /// <summary>
    /// T has to be the type that the matching getter uses. When the argument is null, T is also the
    /// only clue to which client should go.
    /// </summary>
    internal static void Set<T>(T? client)
        where T : class
    {
        // Null removes whatever is registered as T, be it a replacement or the game's own client,
        // and does nothing if there is none. The subject then has no client until its getter is
        // read again.
        if (client is not null)
            Game.Current.Add(client);
        else if (Game.Find<T>() is { } known)
            Game.Current.Remove(known);
    }

    /// <summary>Null while the client isn't made yet, or when another one stands in for it.</summary>
    static TClient? Known<T, TClient>()
        where T : class
        where TClient : class, T => Game.Find<T>() as TClient;
}
