using Engine;

namespace OutGame.Backend;

/// <summary>Whether there is any use in asking the server now.</summary>
public static class NetConnectivity
{
    public static bool IsDefinitelyOffline => Reach == NetworkReach.None;
    public static bool IsPossiblyReachable => !IsDefinitelyOffline;
    public static bool IsInternetLikelyReachable => IsPossiblyReachable;

    /// <summary>The device may be wrong about its network, so it alone never keeps a player out.</summary>
    public static bool ShouldAvoidImmediateHardBlock => true;

    /// <summary>The server of this game is on this machine, so it is there without a cable too.</summary>
    public static NetworkReach Reach =>
        BackendEndpoints.IsOnThisMachine ? NetworkReach.LocalNetwork : Game.Of<ServerConnection>().Network();
}

public enum NetworkReach
{
    None,
    CarrierNetwork,
    LocalNetwork,
}
