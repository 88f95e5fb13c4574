using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>
/// Which terms hold now, as far as the server could be asked, and whether the player has agreed to them.
/// </summary>
sealed class TermsInForce
{
    /// <summary>Where the server has never named any.</summary>
    public const string Usual = "1";

    /// <summary>As the server has told it; it may leave out any of it. Null while it can't be asked.</summary>
    public OpsTermsConfigResponse? Config { get; private set; }

    public bool AreKnown =>
        !string.IsNullOrWhiteSpace(Config?.currentTermsVersion)
        || !string.IsNullOrWhiteSpace(Config?.currentPrivacyVersion);

    /// <summary>What isn't known is asked again the next time.</summary>
    public async Task Read()
    {
        if (!AreKnown)
            Config = (await BackendClient.Ask(BackendClients.Auth.GetTermsConfigAsync(CancellationToken.None))).Granted
                ?? Config;
    }

    /// <summary>The server has others by now.</summary>
    public void Forget() => Config = null;

    /// <summary>Each counts by itself. Those that the server leaves out follow the terms.</summary>
    /// <param name="usual">The terms, if it leaves out them.</param>
    public (string Terms, string Privacy, string Marketing) Versions(string usual)
    {
        string terms = Or(Config?.currentTermsVersion, usual);
        return (terms, Or(Config?.currentPrivacyVersion, terms), Or(Config?.currentMarketingVersion, terms));

        static string Or(string? named, string usual) => string.IsNullOrWhiteSpace(named) ? usual : named;
    }

    /// <summary>What this device remembers stands in for a server that is away.</summary>
    public async Task<bool> AreAccepted() =>
        await AreAcceptedAtServer() ?? AcceptedTermsProof.Covers(AuthRuntimeContext.Instance.FirebaseUid, this);

    /// <summary>Null when it can't be asked.</summary>
    public async Task<bool?> AreAcceptedAtServer() =>
        (await BackendClient.Ask(BackendClients.Auth.GetMyOpsProfileAsync(CancellationToken.None))).Granted is { } own
            ? Match(own.termsAcceptedTermsVersion, own.termsAcceptedPrivacyVersion)
            : null;

    /// <summary>Where nobody knows which terms hold, any that were agreed to will do.</summary>
    public bool Match(string terms, string privacy)
    {
        if (terms.Length == 0 || privacy.Length == 0)
            return false;
        if (!AreKnown)
            return true;
        (string Terms, string Privacy, string Marketing) inForce = Versions(Usual);
        return terms == inForce.Terms && privacy == inForce.Privacy;
    }
}
