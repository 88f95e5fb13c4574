namespace OutGame.Boot;

/// <summary>Why the gate gave no real answer.</summary>
public enum StartupGateFailureReason
{
    None = 0,
    MissingEndpoint = 1,
    PlayerContextUnavailable = 2,
    PlatformServicesInitializationFailed = 3,
    BackendCallFailed = 4,
    NetworkFailed = 5,
    InvalidResponse = 6,
    AppCheckMissingToken = 7,
    Unknown = 8,
}
