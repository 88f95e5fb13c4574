/*
 * Keeps a single consent under one fixed key, written once the server has granted it and compared
 * by TermsInForce when the server can't be asked.
 */
using System.Globalization;
using Engine;
using OutGame.Auth;

namespace OutGame.Boot;

/// <summary>Remembers which terms were accepted on this device, for starts without a server.</summary>
static class AcceptedTermsProof
{
    const string Key = "player_terms_split_consent_local";

    /// <summary>
    /// The uid is read here, not passed in, so DeferredTermsConsent first checks that the player
    /// hasn't changed.
    /// </summary>
    public static void Save(string termsVersion, string privacyVersion)
    {
        StoredJson.Write(
            Key,
            new LocalSplitTermsConsent
            {
                firebaseUid = AuthRuntimeContext.Uid,
                acceptedTermsVersion = termsVersion,
                acceptedPrivacyVersion = privacyVersion,
                acceptedAtUtc = Game.Current.Clock.GetUtcNow().UtcDateTime.ToString("O", CultureInfo.InvariantCulture),
            }
        );
    }

    /// <summary>
    /// False without a record or for another uid. While inForce knows no versions, any two
    /// non-empty ones match.
    /// </summary>
    public static bool Covers(string? uid, TermsInForce inForce) =>
        StoredJson.Read<LocalSplitTermsConsent>(Key) is { } kept
        && kept.firebaseUid == uid
        && inForce.Match(kept.acceptedTermsVersion, kept.acceptedPrivacyVersion);

    /// <summary>The consent as it is stored.</summary>
    sealed class LocalSplitTermsConsent
    {
        public string firebaseUid = "";
        public string acceptedTermsVersion = "";
        public string acceptedPrivacyVersion = "";
        public string acceptedAtUtc = "";
    }
}
