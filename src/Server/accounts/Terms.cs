namespace Server;

/// <summary>What players must agree to before they play.</summary>
static class Terms
{
    const string Service = "terms",
        Privacy = "privacy";

    [Function("opsGetTermsConfig")]
    static OpsTermsConfigResponse Current(Account account)
    {
        string terms = VersionOf(account, Service);
        // These addresses are relative to the one at which the game reaches the server.
        return new()
        {
            currentTermsVersion = terms,
            currentPrivacyVersion = VersionOf(account, Privacy),
            currentMarketingVersion = terms,
            serviceTermsUrl = "/" + Service,
            privacyPolicyUrl = "/" + Privacy,
        };
    }

    [Function("authAcceptTerms")]
    static AuthAcceptTermsResponse Accept(Account account, AuthAcceptTermsRequest asked)
    {
        // The player has read outdated terms.
        if (
            asked.acceptedTermsVersion != VersionOf(account, Service)
            || asked.acceptedPrivacyVersion != VersionOf(account, Privacy)
        )
            throw new RefusedException("INVALID_ARGUMENT", "Other terms are in force.");
        AcceptedTerms terms = account.Get<AcceptedTerms>();
        terms.Accept(asked, account.Now);
        return terms.ToResponse(account.Id);
    }

    static string VersionOf(Account account, string page) => account.Content.Get<HousePage>(page).version;
}
