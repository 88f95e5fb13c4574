using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>
/// Which terms hold now, as far as the server could be asked, and whether the player has agreed to them.
/// </summary>
sealed class TermsInForce
{
    /// <summary>The version when the server has never named one.</summary>
    public const string Usual = "1";

    /// <summary>The server's answer, which may leave out any part. Null without one.</summary>
    public OpsTermsConfigResponse? Config { get; private set; }

    public bool AreKnown =>
        !string.IsNullOrWhiteSpace(Config?.currentTermsVersion)
        || !string.IsNullOrWhiteSpace(Config?.currentPrivacyVersion);

    /// <summary>Asks the server, unless the terms are known already.</summary>
    public async Task Read()
    {
        if (AreKnown)
            return;
        ServerAnswer<OpsTermsConfigResponse> answer = await BackendClient.Ask(
            BackendClients.Auth.GetTermsConfigAsync(CancellationToken.None)
        );
        Config = answer.Granted ?? Config; // A later request may fail.
    }

    /// <summary>Called when the server may have newer terms.</summary>
    public void Forget() => Config = null;

    /// <summary>
    /// The versions that hold now. Those that the server leaves out are the same as that of the terms.
    /// </summary>
    /// <param name="usual">The version of the terms, if the server leaves it out, too.</param>
    public (string Terms, string Privacy, string Marketing) Versions(string usual)
    {
        string terms = Or(Config?.currentTermsVersion, usual);
        return (terms, Or(Config?.currentPrivacyVersion, terms), Or(Config?.currentMarketingVersion, terms));

        static string Or(string? named, string usual) => string.IsNullOrWhiteSpace(named) ? usual : named;
    }

    /// <summary>When the server can't be asked, this device may remember it.</summary>
    public async Task<bool> AreAccepted() =>
        await AreAcceptedAtServer() ?? AcceptedTermsProof.Covers(AuthRuntimeContext.Instance.FirebaseUid, this);

    /// <summary>Null when the server can't be asked.</summary>
    public async Task<bool?> AreAcceptedAtServer()
    {
        ServerAnswer<OpsMyProfileResponse> answer = await BackendClient.Ask(
            BackendClients.Auth.GetMyOpsProfileAsync(CancellationToken.None)
        );
        return answer.Granted is { } own ? Match(own.termsAcceptedTermsVersion, own.termsAcceptedPrivacyVersion) : null;
    }

    /// <summary>True for the current versions. While they aren't known, any that was accepted will do.</summary>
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
