namespace OutGame.Analytics;

/// <summary>Who knows what is told: the server, or only this device.</summary>
public static class RtAuthority
{
    public const string ServerSnapshot = "server_snapshot";
    public const string LocalPending = "local_pending";
    public const string ClientObserved = "client_observed";
    public const string Unknown = "unknown";

    public static IReadOnlyList<string> All { get; } = [ServerSnapshot, LocalPending, ClientObserved, Unknown];
}
