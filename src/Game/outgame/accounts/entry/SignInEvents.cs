/*
 * Reports the attempt, success or failure of a sign-in to the analytics, holding no state and
 * naming the login in each event through one shared helper.
 */
using OutGame.Analytics;

namespace OutGame.Auth;

/// <summary>Tells the telemetry of sign-ins.</summary>
static class SignInEvents
{
    public static void TellAttempt(AuthProviderType provider, bool isAuto) =>
        AnalyticsEventManager.Instance.LogLoginAttempt(NameOf(provider, isAuto), isAuto);

    public static void TellSuccess(AuthResult auth, bool isNew, bool isAuto)
    {
        AnalyticsEventManager analytics = AnalyticsEventManager.Instance;
        string uid = auth.FirebaseUser?.UserId ?? "unknown";
        analytics.LogLogin(NameOf(auth.Provider, isAuto), isNew, uid);
        // The launch counts are read as they stand now, so SignInFinalization raises them before
        // it calls this.
        LocalData local = SaveLoadDataManager.Instance.Local;
        analytics.LogSessionInit(uid, local.launchCountToday, local.launchCountTotal);
    }

    public static void TellFailure(AuthProviderType provider, bool isAuto, string message)
    {
        // The first match wins: "network timeout" counts as a timeout. Case matters, so "TIMEOUT"
        // ends as Unknown.
        string reason =
            Has("timeout") || Has("Timeout") ? AnalyticsErrorReason.NetworkTimeout
            : Has("network") || Has("Network") ? AnalyticsErrorReason.NetworkError
            : AnalyticsErrorReason.Unknown;
        AnalyticsEventManager.Instance.LogLoginFailure(NameOf(provider, isAuto), isAuto, reason);

        bool Has(string word) => message.Contains(word, StringComparison.Ordinal);
    }

    /// <summary>
    /// An automatic sign-in hides its provider: Guest gives "guest" when the player asked,
    /// otherwise "auto".
    /// </summary>
    static string NameOf(AuthProviderType provider, bool isAuto) =>
        isAuto ? "auto" : provider.ToString().ToLowerInvariant();
}
