namespace OutGame.Analytics;

/// <summary>
/// Why a sign-in failed, or a press on "try again" did nothing. Some of these reasons never occur in this game, but
/// programs that read the events know all of them.
/// </summary>
public static class AnalyticsErrorReason
{
    public const string NetworkTimeout = "network_timeout";
    public const string NetworkError = "network_error";
    public const string AuthDeclined = "auth_declined";
    public const string AuthInvalidToken = "auth_invalid_token";
    public const string AuthCanceled = "auth_canceled";
    public const string ServerError = "server_5xx";
    public const string SdkInitFail = "sdk_init_fail";
    public const string Unknown = "unknown";
    public const string ModeNone = "mode_none";
    public const string AlreadyRunning = "already_running";
    public const string DuplicateClick = "duplicate_click";
    public const string ButtonUnbound = "button_unbound";
    public const string ManagerMissing = "manager_missing";
    public const string WatchdogTimeout = "watchdog_timeout";
    public const string OfflineBypass = "offline_bypass";
    public const string EmptyRunId = "empty_run_id";
}
