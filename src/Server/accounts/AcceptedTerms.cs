/*
 * Keeps only the latest agreement: Accept overwrites every field from the request, and ToResponse
 * builds the answer from what the record then holds.
 */
namespace Server;

/// <summary>What the player has agreed to, and when.</summary>
sealed class AcceptedTerms
{
    /// <summary>
    /// Empty until Accept has run.
    /// </summary>
    public string termsVersion = "",
        privacyVersion = "",
        marketingVersion = "";
    public bool isMarketingAccepted;

    /// <summary>In milliseconds since 1970.</summary>
    public long acceptedAt;

    public void Accept(AuthAcceptTermsRequest asked, DateTimeOffset now)
    {
        termsVersion = asked.acceptedTermsVersion;
        privacyVersion = asked.acceptedPrivacyVersion;
        // Copied even if marketing was declined, so only isMarketingAccepted tells the player's
        // choice.
        marketingVersion = asked.marketingAcceptedVersion;
        isMarketingAccepted = asked.marketingAccepted;
        acceptedAt = now.ToUnixTimeMilliseconds();
    }

    /// <summary>
    /// The marketing version and the time of acceptance stay out of the answer.
    /// </summary>
    public AuthAcceptTermsResponse ToResponse(string uid) =>
        new()
        {
            uid = uid,
            acceptedTermsVersion = termsVersion,
            acceptedPrivacyVersion = privacyVersion,
            marketingAccepted = isMarketingAccepted,
        };
}
