/*
 * Checks that a player can agree only to the current terms and privacy policy, both together, and
 * that their pages open in his language without signing in. What was agreed to is read back from
 * the profile, and the addresses of the pages come from the server's own configuration.
 */
using Microsoft.AspNetCore.TestHost;
using Xunit;

public sealed class TermsTests
{
    [Theory]
    [InlineData("1", "1", true)]
    [InlineData("2", "1", false)]
    [InlineData("1", "", false)]
    public async Task Only_the_terms_of_today_can_be_agreed_to(string terms, string privacy, bool isAccepted)
    {
        await using OneAccount account = await OneAccount.Start();
        // The request is sent once, here; both branches below wait for this same task.
        Task<AuthAcceptTermsResponse> asked = account.Ask<AuthAcceptTermsResponse>(
            "authAcceptTerms",
            new AuthAcceptTermsRequest { acceptedTermsVersion = terms, acceptedPrivacyVersion = privacy }
        );
        if (isAccepted)
            await asked;
        else
            Assert.Contains("INVALID_ARGUMENT", await OneAccount.Refusal(() => asked));
        // A refusal must leave no trace, even where one of the two versions was right.
        Assert.Equal(
            isAccepted ? terms : "",
            (await account.Ask<OpsMyProfileResponse>("opsGetMyProfile")).termsAcceptedTermsVersion
        );
    }

    /// <summary>
    /// There is no Swedish page, so the next wish, Korean, is taken. The code kok only begins like
    /// ko and is another language, so it falls back to English.
    /// </summary>
    [Theory]
    [InlineData("serviceTermsUrl", "en", "Terms of service")]
    [InlineData("privacyPolicyUrl", "ko", "개인정보 처리방침")]
    [InlineData("serviceTermsUrl", "sv-SE, ko;q=0.8", "이용약관")]
    [InlineData("serviceTermsUrl", "kok-IN", "Terms of service")]
    [InlineData("serviceTermsUrl", "zh-tw", "服務條款")]
    public async Task Everybody_can_read_them_in_his_language(string link, string language, string title)
    {
        await using OneAccount account = await OneAccount.Start();
        OpsTermsConfigResponse config = await account.Ask<OpsTermsConfigResponse>("opsGetTermsConfig");
        using HttpClient browser = account.Server.Host.GetTestClient();
        using HttpResponseMessage page = await browser.GetAsync(
            $"{(link == "serviceTermsUrl" ? config.serviceTermsUrl : config.privacyPolicyUrl)}?language={language}",
            TestContext.Current.CancellationToken
        );
        // Looks for the title as a heading, since it tells both the language and which of the two
        // documents was served.
        Assert.Equal(
            ("text/html", true),
            (
                page.Content.Headers.ContentType?.MediaType,
                (await page.Content.ReadAsStringAsync(TestContext.Current.CancellationToken)).Contains(
                    $"<h1>{title}</h1>"
                )
            )
        );
    }
}
