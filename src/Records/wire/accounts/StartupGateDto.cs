/// <summary>
/// What every game is told before its player has signed in: whether it may start, and what is switched off. A text that
/// is left out is null, which is not the same as an empty one.
/// </summary>
[Folder("accounts")]
public sealed class StartupGateDto : ContentRecord
{
    public const string FileName = "startup-gate-prod";

    public bool enabled,
        forceUpdate;

    /// <summary>An older game must be updated first.</summary>
    public string? minimumVersion;

    public string? latestVersion;
    public bool maintenance;

    /// <summary>Where they are given, they replace the texts of the single cases below.</summary>
    public string? title,
        message;

    public string? maintenanceTitle,
        maintenanceMessage,
        forceUpdateTitle,
        forceUpdateMessage;
    public string? androidStoreUrl,
        iosStoreUrl,
        storeUrl;

    /// <summary>
    /// The game ignores it: players who wait for the end of the maintenance may ask again at any time.
    /// </summary>
    public int retryAfterSeconds;

    public string? recommendedVersion,
        recommendedUpdateTitle,
        recommendedUpdateMessage;

    /// <summary>The version of the content in force. Raising it doesn't restart any game.</summary>
    public int runtimeRevision;

    /// <summary>Games that began with older content than this restart.</summary>
    public int forceRestartRevision;

    public string? runtimeRestartTitle,
        runtimeRestartMessage;

    /// <summary>"store" sends players there; with anything else the game begins anew.</summary>
    public string? runtimeRestartMode;

    public RunContentPolicyDto? runContentPolicy;
}

/// <summary>Some hosts wrap the document in this.</summary>
public sealed class StartupGateApiEnvelope
{
    public bool success;
    public StartupGateDto? data;
    public string? message;
}

/// <summary>What comes instead of the document when its host can't give it.</summary>
public sealed class StartupGateErrorResponse
{
    public bool success;
    public string? error,
        message;
}
