using Engine;

namespace OutGame.Backend;

/// <summary>Whether there is any use in asking the server now.</summary>
public static class NetConnectivity
{
    public static bool IsDefinitelyOffline => Reach == NetworkReach.None;
    public static bool IsPossiblyReachable => !IsDefinitelyOffline;
    public static bool IsInternetLikelyReachable => IsPossiblyReachable;

    /// <summary>
    /// The device may be wrong about its network, so no player is kept out of the game for that reason alone.
    /// </summary>
    public static bool ShouldAvoidImmediateHardBlock => true;

    /// <summary>A server on this machine can be reached without any network.</summary>
    public static NetworkReach Reach =>
        BackendEndpoints.IsOnThisMachine ? NetworkReach.LocalNetwork : Game.Of<ServerConnection>().Network();
}

public enum NetworkReach
{
    None,
    CarrierNetwork,
    LocalNetwork,
}
