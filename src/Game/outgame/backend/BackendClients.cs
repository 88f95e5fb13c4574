using Engine;

namespace OutGame.Backend;

/// <summary>Where the game finds whom to ask about a subject. Each is made when it is first needed.</summary>
public static class BackendClients
{
    public static IBackendAuthClient Auth => Get<IBackendAuthClient>(static () => new FirebaseBackendAuthClient());
    public static IBackendAccountClient Account => Get<IBackendAccountClient>(static () => new FirebaseBackendAccountClient());
    public static IGenericEventBackendClient GenericEvent => Get<IGenericEventBackendClient>(static () => new FirebaseGenericEventBackendClient());
    public static IStoneBackendClient Stone => Get<IStoneBackendClient>(static () => new FirebaseStoneBackendClient());
    public static IGachaBackendClient Gacha => Get<IGachaBackendClient>(static () => new FirebaseGachaBackendClient());
    public static IBlessBackendClient Bless => Get<IBlessBackendClient>(static () => new FirebaseBlessBackendClient());
    public static IDailyBackendClient Daily => Get<IDailyBackendClient>(static () => new FirebaseDailyBackendClient());
    public static IQuestBackendClient Quest => Get<IQuestBackendClient>(static () => new FirebaseQuestBackendClient());
    public static IAchievementBackendClient Achievement => Get<IAchievementBackendClient>(static () => new FirebaseAchievementBackendClient());
    public static IHeroDictionaryBackendClient HeroDictionary => Get<IHeroDictionaryBackendClient>(static () => new FirebaseHeroDictionaryBackendClient());
    public static IIapBackendClient Iap => Get<IIapBackendClient>(static () => new FirebaseIapBackendClient());
    public static ILeaderboardBackendClient Leaderboard => Get<ILeaderboardBackendClient>(static () => new FirebaseLeaderboardBackendClient());
    public static IProfileBackendClient Profile => Get<IProfileBackendClient>(static () => new FirebaseProfileBackendClient());
    public static IEventShellBackendClient EventShell => Get<IEventShellBackendClient>(static () => new FirebaseEventShellBackendClient());
    public static IBorderBlockadeBackendClient BorderBlockade => Get<IBorderBlockadeBackendClient>(static () => new FirebaseBorderBlockadeBackendClient());
    public static FirebaseStartupBackendClient Startup => Get(static () => new FirebaseStartupBackendClient());

    public static void SetAuth(IBackendAuthClient? client) => Set(client);
    public static void SetAccount(IBackendAccountClient? client) => Set(client);
    public static void SetGenericEvent(IGenericEventBackendClient? client) => Set(client);
    public static void SetStone(IStoneBackendClient? client) => Set(client);
    public static void SetGacha(IGachaBackendClient? client) => Set(client);
    public static void SetBless(IBlessBackendClient? client) => Set(client);
    public static void SetDaily(IDailyBackendClient? client) => Set(client);
    public static void SetQuest(IQuestBackendClient? client) => Set(client);
    public static void SetAchievement(IAchievementBackendClient? client) => Set(client);
    public static void SetHeroDictionary(IHeroDictionaryBackendClient? client) => Set(client);
    public static void SetIap(IIapBackendClient? client) => Set(client);
    public static void SetLeaderboard(ILeaderboardBackendClient? client) => Set(client);
    public static void SetProfile(IProfileBackendClient? client) => Set(client);
    public static void SetEventShell(IEventShellBackendClient? client) => Set(client);
    public static void SetBorderBlockade(IBorderBlockadeBackendClient? client) => Set(client);

    /// <summary>Another account plays from now on.</summary>
    public static void ResetAccountScopedReadCaches()
    {
        Game.Find<IGenericEventBackendClient>()?.InvalidateActiveEventsCache();
        (Game.Find<IBackendAuthClient>() as FirebaseBackendAuthClient)?.InvalidateOpsProfileCache();
        (Game.Find<IAchievementBackendClient>() as FirebaseAchievementBackendClient)?.InvalidateStateCache();
        (Game.Find<IBlessBackendClient>() as FirebaseBlessBackendClient)?.InvalidateUnlocksCache();
        if (Game.Find<IGachaBackendClient>() is FirebaseGachaBackendClient gacha)
        {
            gacha.InvalidateFreeStatusCache();
            gacha.InvalidateDimensionProgressCache();
        }
        (Game.Find<IIapBackendClient>() as FirebaseIapBackendClient)?.InvalidatePackageCatalogCache();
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
