using Engine;
using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Which terms hold now, as far as the server could be asked, and whether the player has agreed to them.</summary>
sealed class TermsInForce
{
    const string Usual = "1";

    /// <summary>Null while nobody knows.</summary>
    public OpsTermsConfigResponse? Config { get; private set; }

    /// <summary>A server that is away is asked again the next time.</summary>
    public async Task Read()
    {
        if (Config is not null) return;
        Config = (await BackendClient.Ask(BackendClients.Auth.GetTermsConfigAsync(CancellationToken.None))).Granted is { } told ? Complete(told) : null;
    }

    /// <summary>The server may name only some of them. What it leaves out follows the terms.</summary>
    static OpsTermsConfigResponse? Complete(OpsTermsConfigResponse told)
    {
        if (string.IsNullOrWhiteSpace(told.currentTermsVersion) && string.IsNullOrWhiteSpace(told.currentPrivacyVersion)) return null;
        string terms = Or(told.currentTermsVersion, Usual);
        (told.currentTermsVersion, told.currentPrivacyVersion, told.currentMarketingVersion) = (terms, Or(told.currentPrivacyVersion, terms), Or(told.currentMarketingVersion, terms));
        return told;

        static string Or(string? named, string usual) => string.IsNullOrWhiteSpace(named) ? usual : named;
    }

    /// <summary>The server has others by now.</summary>
    public void Forget() => Config = null;

    /// <summary>What this device remembers stands in for a server that is away.</summary>
    public async Task<bool> AreAccepted() => await AreAcceptedAtServer() ?? AcceptedTermsProof.Covers(AuthRuntimeContext.ExistingInstance?.FirebaseUid, Config);

    /// <summary>Null when it can't be asked.</summary>
    public async Task<bool?> AreAcceptedAtServer() =>
        (await BackendClient.Ask(BackendClients.Auth.GetMyOpsProfileAsync(CancellationToken.None))).Granted is { } own ? Match(own.termsAcceptedTermsVersion, own.termsAcceptedPrivacyVersion, Config) : null;

    /// <summary>Where nobody knows which terms hold, any that were agreed to will do.</summary>
    public static bool Match(string terms, string privacy, OpsTermsConfigResponse? inForce) =>
        terms.Length > 0 && privacy.Length > 0 && (inForce is null || terms == inForce.currentTermsVersion && privacy == inForce.currentPrivacyVersion);
}
