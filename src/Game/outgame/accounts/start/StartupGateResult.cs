/*
 * Holds the gate's decision with the texts, versions, store pages and revisions that belong to it.
 * The factory methods take two paths into one constructor: From copies a document that was read,
 * and Without fills in empty values when there is none. The constructor replaces missing texts
 * with "", negative revisions with 0 and a missing policy with the embedded empty one, so readers
 * needn't check for null there. RetryAfterSeconds is the value that may stay null.
 */
namespace OutGame.Boot;

/// <summary>The answer of the startup gate. It never changes, and none of its texts is null.</summary>
public sealed class StartupGateResult
{
    /// <summary>
    /// The title of a pass whose document has none, and of a soft pass.
    /// </summary>
    const string Ready = "Ready";

    public StartupGateResult(
        StartupGateDecision decision,
        string? title,
        string? message,
        string? minimumVersion,
        string? latestVersion,
        string? androidStoreUrl,
        string? iosStoreUrl,
        string storeUrl,
        int? retryAfterSeconds,
        StartupGateFailureReason failureReason,
        string? recommendedVersion,
        string? recommendedUpdateTitle,
        string? recommendedUpdateMessage,
        int runtimeRevision,
        int forceRestartRevision,
        string? runtimeRestartTitle,
        string? runtimeRestartMessage,
        string? runtimeRestartMode,
        RunContentPolicySnapshot? runContentPolicy
    )
    {
        Decision = decision;
        Title = title ?? "";
        Message = message ?? "";
        MinimumVersion = minimumVersion ?? "";
        LatestVersion = latestVersion ?? "";
        AndroidStoreUrl = androidStoreUrl ?? "";
        IosStoreUrl = iosStoreUrl ?? "";
        // Taken as it is, without a null check: From passes a resolved address and Without passes
        // "".
        StoreUrl = storeUrl;
        RetryAfterSeconds = retryAfterSeconds;
        FailureReason = failureReason;
        RecommendedVersion = recommendedVersion ?? "";
        RecommendedUpdateTitle = recommendedUpdateTitle ?? "";
        RecommendedUpdateMessage = recommendedUpdateMessage ?? "";
        // A revision of -3 becomes 0, the same value as in a result without a document.
        RuntimeRevision = Math.Max(0, runtimeRevision);
        ForceRestartRevision = Math.Max(0, forceRestartRevision);
        RuntimeRestartTitle = runtimeRestartTitle ?? "";
        RuntimeRestartMessage = runtimeRestartMessage ?? "";
        RuntimeRestartMode = runtimeRestartMode ?? "";
        RunContentPolicy = runContentPolicy ?? RunContentPolicySnapshot.EmbeddedEmpty;
    }

    public StartupGateDecision Decision { get; }
    public string Title { get; }
    public string Message { get; }
    public string MinimumVersion { get; }
    public string LatestVersion { get; }
    public string AndroidStoreUrl { get; }
    public string IosStoreUrl { get; }

    /// <summary>The page for this platform.</summary>
    public string StoreUrl { get; }

    /// <summary>
    /// Nothing uses it, since players may ask again at any time. Null when the server doesn't name it.
    /// </summary>
    public int? RetryAfterSeconds { get; }

    /// <summary>
    /// None for all results made from a document, including those that block. IsSoftPassTransient
    /// relies on this to tell a real pass from one without an answer.
    /// </summary>
    public StartupGateFailureReason FailureReason { get; }
    public string RecommendedVersion { get; }
    public string RecommendedUpdateTitle { get; }
    public string RecommendedUpdateMessage { get; }
    public int RuntimeRevision { get; }
    public int ForceRestartRevision { get; }
    public string RuntimeRestartTitle { get; }
    public string RuntimeRestartMessage { get; }
    /// <summary>
    /// RestartsInStore compares this without regard to case. A missing mode is "" and so doesn't
    /// lead to the store.
    /// </summary>
    public string RuntimeRestartMode { get; }
    public RunContentPolicySnapshot RunContentPolicy { get; }

    /// <summary>
    /// True for a soft pass too, but false for FailedTransient. Whoever wants to let a player in
    /// after a failure needs a result from SoftPassedTransient.
    /// </summary>
    public bool CanProceedToAuth => Decision == StartupGateDecision.Passed;

    /// <summary>The player passes because the gate could not be asked.</summary>
    public bool IsSoftPassTransient => CanProceedToAuth && FailureReason != StartupGateFailureReason.None;

    /// <summary>The button of a restart leads to the new version.</summary>
    public bool RestartsInStore => RuntimeRestartMode.Equals("store", StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// Ready replaces a title that is null, but an empty one stays empty. This is the one factory
    /// that keeps the recommended version and its texts.
    /// </summary>
    public static StartupGateResult Passed(StartupGateDto document) =>
        From(document, StartupGateDecision.Passed, document.title ?? Ready, isRecommending: true);

    /// <summary>
    /// Expects the title and message to be chosen already, as PublicStartupGateClient does before
    /// the call. A title that is still null becomes "".
    /// </summary>
    public static StartupGateResult BlockedByMaintenance(StartupGateDto document) =>
        From(document, StartupGateDecision.BlockedByMaintenance, document.title, isRecommending: false);

    public static StartupGateResult BlockedByForceUpdate(StartupGateDto document) =>
        From(document, StartupGateDecision.BlockedByForceUpdate, document.title, isRecommending: false);

    /// <summary>
    /// The message is for the caller to show or log; the title stays empty.
    /// </summary>
    public static StartupGateResult FailedTransient(string message, StartupGateFailureReason reason) =>
        Without(StartupGateDecision.FailedTransient, "", message, reason);

    /// <summary>
    /// The reason must not be None, or the result would look like a real pass to
    /// IsSoftPassTransient.
    /// </summary>
    public static StartupGateResult SoftPassedTransient(StartupGateFailureReason reason) =>
        Without(StartupGateDecision.Passed, Ready, "", reason);

    /// <summary>
    /// Clears the recommendation for blocked players, who can't choose to play on. A retry time
    /// below 1 counts as not named: 0 becomes null, 30 stays 30. The failure reason is None, since
    /// a document was read.
    /// </summary>
    static StartupGateResult From(
        StartupGateDto document,
        StartupGateDecision decision,
        string? title,
        bool isRecommending
    ) =>
        new(
            decision,
            title,
            document.message,
            document.minimumVersion,
            document.latestVersion,
            document.androidStoreUrl,
            document.iosStoreUrl,
            ResolveStoreUrl(document),
            document.retryAfterSeconds >= 1 ? document.retryAfterSeconds : null,
            StartupGateFailureReason.None,
            isRecommending ? document.recommendedVersion : "",
            isRecommending ? document.recommendedUpdateTitle : "",
            isRecommending ? document.recommendedUpdateMessage : "",
            document.runtimeRevision,
            document.forceRestartRevision,
            document.runtimeRestartTitle,
            document.runtimeRestartMessage,
            document.runtimeRestartMode,
            RunContentPolicySnapshot.FromDtoOrEmpty(document.runContentPolicy)
        );

    /// <summary>
    /// The page for this platform is "" here and not a default from StartupGateDefaults, since
    /// ResolveStoreUrl runs for documents alone.
    /// </summary>
    static StartupGateResult Without(
        StartupGateDecision decision,
        string title,
        string message,
        StartupGateFailureReason reason
    ) =>
        new(
            decision,
            title,
            message,
            minimumVersion: null,
            latestVersion: null,
            androidStoreUrl: null,
            iosStoreUrl: null,
            storeUrl: "",
            retryAfterSeconds: null,
            reason,
            recommendedVersion: null,
            recommendedUpdateTitle: null,
            recommendedUpdateMessage: null,
            runtimeRevision: 0,
            forceRestartRevision: 0,
            runtimeRestartTitle: null,
            runtimeRestartMessage: null,
            runtimeRestartMode: null,
            runContentPolicy: null
        );

    /// <summary>
    /// Picks the page by the system the game runs on, and falls back to StartupGateDefaults when
    /// the document names none.
    /// </summary>
    static string ResolveStoreUrl(StartupGateDto document)
    {
        string? android = document.androidStoreUrl,
            ios = document.iosStoreUrl;
        // The Android page is left out, since it is of no use on iOS.
        if (OperatingSystem.IsIOS())
            return FirstWritten(ios, document.storeUrl) ?? StartupGateDefaults.IosStoreUrl;
        // The platform's own page goes before the general one. If androidStoreUrl is null,
        // storeUrl is " " and iosStoreUrl has an address, that last one is taken.
        if (OperatingSystem.IsAndroid())
            return FirstWritten(android, document.storeUrl, ios) ?? StartupGateDefaults.AndroidStoreUrl;
        // Other systems have no page of their own, so the general one comes first.
        return FirstWritten(document.storeUrl, android, ios) ?? StartupGateDefaults.AndroidStoreUrl;

        // Skips null and blank addresses in the order given. Array.Find returns null when none is
        // left, which lets the ?? of the callers reach the default.
        static string? FirstWritten(params string?[] urls) =>
            Array.Find(urls, static url => !string.IsNullOrWhiteSpace(url));
    }
}
