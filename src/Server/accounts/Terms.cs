namespace Server;

/// <summary>What players must agree to before they play.</summary>
static class Terms
{
    const string Version = "1";

    [Function("opsGetTermsConfig")]
    static OpsTermsConfigResponse Current(Account account) => new() { currentTermsVersion = Version, currentPrivacyVersion = Version, currentMarketingVersion = Version };

    [Function("authAcceptTerms")]
    static AuthAcceptTermsResponse Accept(Account account, AuthAcceptTermsRequest asked)
    {
        AcceptedTerms terms = account.Get<AcceptedTerms>();
        terms.Accept(asked, account.Now);
        return terms.ToResponse(account.Id);
    }
}
