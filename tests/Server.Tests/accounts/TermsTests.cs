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
        Task<AuthAcceptTermsResponse> asked = account.Ask<AuthAcceptTermsResponse>(
            "authAcceptTerms",
            new AuthAcceptTermsRequest { acceptedTermsVersion = terms, acceptedPrivacyVersion = privacy }
        );
        if (isAccepted)
            await asked;
        else
            Assert.Contains("INVALID_ARGUMENT", await OneAccount.Refusal(() => asked));
        Assert.Equal(
            isAccepted ? terms : "",
            (await account.Ask<OpsMyProfileResponse>("opsGetMyProfile")).termsAcceptedTermsVersion
        );
    }

    [Theory]
    [InlineData("serviceTermsUrl", "en", "Terms of service")]
    [InlineData("privacyPolicyUrl", "ko", "개인정보 처리방침")]
    [InlineData("serviceTermsUrl", "sv-SE, ko;q=0.8", "이용약관")]
    [InlineData("serviceTermsUrl", "kok-IN", "Terms of service")]
    public async Task Everybody_can_read_them_in_his_language(string link, string language, string title)
    {
        await using OneAccount account = await OneAccount.Start();
        OpsTermsConfigResponse config = await account.Ask<OpsTermsConfigResponse>("opsGetTermsConfig");
        using HttpClient browser = account.Server.Host.GetTestClient();
        using HttpResponseMessage page = await browser.GetAsync(
            $"{(link == "serviceTermsUrl" ? config.serviceTermsUrl : config.privacyPolicyUrl)}?language={language}",
            TestContext.Current.CancellationToken
        );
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

    /// <summary>The first answer stays, or whoever is too young would move for a moment.</summary>
    [Fact]
    public async Task Where_somebody_lives_is_asked_once()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal(("KR", false, false), await Register("KR"));
        Assert.Equal(("KR", true, false), await Register("US"));
        await account.Ask<AccountSetAgeVerifiedResponse>(
            "accountSetAgeVerified",
            new AccountSetAgeVerifiedRequest { ageVerified = true, ageGateVersion = "1" }
        );
        Assert.Equal(("KR", true, true), await Register("US"));
        await Assert.ThrowsAsync<InvalidOperationException>(() => Register("Korea"));

        async Task<(string, bool, bool)> Register(string country)
        {
            AccountSetCountryResponse told = await account.Ask<AccountSetCountryResponse>(
                "accountSetCountry",
                new AccountSetCountryRequest { country = country }
            );
            return (told.registeredCountry, told.alreadySet, told.ageVerified);
        }
    }

    [Theory]
    [InlineData("", 31, true)]
    [InlineData("", 29, false)]
    [InlineData("agreed", 31, false)]
    [InlineData("played", 31, false)]
    [InlineData("banned", 31, false)]
    public async Task A_guest_who_never_went_in_is_forgotten_after_a_month(string done, int days, bool isForgotten)
    {
        await using OneAccount account = await OneAccount.Start();
        await account.Ask<BootstrapUserResponse>("gameAuthBootstrapUser");
        if (done == "agreed")
            await account.Ask<AuthAcceptTermsResponse>(
                "authAcceptTerms",
                new AuthAcceptTermsRequest { acceptedTermsVersion = "1", acceptedPrivacyVersion = "1" }
            );
        if (done == "played")
            await account.Enter(0);
        if (done == "banned")
            await account.Server.SetStatus(account.Player.Identity.uid, AccountStatusValues.Banned);
        account.WaitDays(days);
        await account.Server.ForgetAbandonedGuests(TestContext.Current.CancellationToken);
        // An account is thrown away a day after its time is over, since the clock may have been ahead.
        account.WaitDays(1);
        await account.Server.ForgetAbandonedGuests(TestContext.Current.CancellationToken);
        Assert.Equal(isForgotten, (await account.Ask<BootstrapUserResponse>("gameAuthBootstrapUser")).created);
    }
}
