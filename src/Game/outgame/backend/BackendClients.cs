using Engine;

namespace OutGame.Backend;

/// <summary>Where the game finds whom to ask about a subject. Each is made when it is first needed.</summary>
public static class BackendClients
{
    public static IBackendAuthClient Auth => Get<IBackendAuthClient>(static () => new FirebaseBackendAuthClient());
    public static IBackendAccountClient Account => Get<IBackendAccountClient>(static () => new FirebaseBackendAccountClient());
    public static FirebaseStartupBackendClient Startup => Get(static () => new FirebaseStartupBackendClient());

    public static void SetAuth(IBackendAuthClient? client) => Set(client);
    public static void SetAccount(IBackendAccountClient? client) => Set(client);

    /// <summary>Another account plays from now on.</summary>
    public static void ResetAccountScopedReadCaches() => (Game.Find<IBackendAuthClient>() as FirebaseBackendAuthClient)?.InvalidateOpsProfileCache();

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
