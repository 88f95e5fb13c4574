/*
 * Sorts accounts by what ties them to a login, using the server's status text or the local
 * provider. Resolve joins the two, so a null status with the provider Guest still gives Guest.
 * NeedsExplicitLink then judges the resulting state.
 */
namespace OutGame.Auth;

/// <summary>What brings an account back on another device.</summary>
public enum GameAccountLinkState
{
    Guest = 0,
    PlatformAuto = 1,
    ExplicitLinked = 2,
    Debug = 3,
    Unknown = 4,
}

public static class GameAccountLinkStateHelper
{
    /// <summary>True when the account would be lost with this device.</summary>
    public static bool NeedsExplicitLink(GameAccountLinkState state) =>
        state is GameAccountLinkState.Guest or GameAccountLinkState.PlatformAuto;

    /// <summary>
    /// PlatformAuto never comes from here, only from the server's text. HasLogin is asked before
    /// the Debug arm, so a provider it accepts counts as linked.
    /// </summary>
    public static GameAccountLinkState FromProvider(AuthProviderType provider) =>
        provider switch
        {
            AuthProviderType.Guest => GameAccountLinkState.Guest,
            var login when AuthService.HasLogin(login) => GameAccountLinkState.ExplicitLinked,
            AuthProviderType.Debug => GameAccountLinkState.Debug,
            _ => GameAccountLinkState.Unknown,
        };

    /// <summary>
    /// The match is exact, case included. Null or any other text becomes Unknown, which sends
    /// Resolve to the provider.
    /// </summary>
    public static GameAccountLinkState FromServerStatus(string? accountLinkStatus) =>
        accountLinkStatus switch
        {
            "guest" => GameAccountLinkState.Guest,
            "platform_auto" => GameAccountLinkState.PlatformAuto,
            "explicit_linked" => GameAccountLinkState.ExplicitLinked,
            "debug" => GameAccountLinkState.Debug,
            _ => GameAccountLinkState.Unknown,
        };

    /// <summary>The server's status counts, unless it is unknown.</summary>
    public static GameAccountLinkState Resolve(string? serverStatus, AuthProviderType provider) =>
        FromServerStatus(serverStatus) is not GameAccountLinkState.Unknown and var told ? told : FromProvider(provider);
}
