/*
 * Adds a BuildAttestation to the game when it has no IAttestation yet; one added earlier stays in
 * use.
 */
using Engine;

namespace OutGame.Backend;

/// <summary>Chooses the service that vouches for this program.</summary>
public static class FirebaseAppCheckBootstrap
{
    public static bool IsProviderFactoryRegistered => Game.Find<IAttestation>() is not null;

    /// <summary>For the log.</summary>
    public static string ProviderSelectionSummary =>
        Game.Find<IAttestation>() is { } chosen ? $"{chosen.GetType().Name}(desktop)" : "unresolved";

    public static void RegisterProviderFactoryOnce()
    {
        // AppCheckTokenProvider.GetTokenAsync comes here on every call, so later calls must add
        // nothing.
        if (!IsProviderFactoryRegistered)
            Game.Current.Add<IAttestation>(new BuildAttestation());
    }
}
