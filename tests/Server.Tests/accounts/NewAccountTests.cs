/*
 * Covers the first days of an account: the country it is registered in, and when an unused guest
 * is forgotten. The country test asks several times and expects the first answer to stay. The
 * other test lets one guest do a single thing or nothing, moves the clock, runs the tidying and
 * asks for the account again, where created tells whether it had to be made anew.
 */
using Xunit;

public sealed class NewAccountTests
{
    /// <summary>The first answer stays, or whoever is too young would move for a moment.</summary>
    [Fact]
    public async Task Where_somebody_lives_is_asked_once()
    {
        await using OneAccount account = await OneAccount.Start();
        Assert.Equal(("KR", false, false), await Register("KR"));
        // A second country is no error: the answer repeats KR and says that it was already set.
        Assert.Equal(("KR", true, false), await Register("US"));
        await account.Ask<AccountSetAgeVerifiedResponse>(
            "accountSetAgeVerified",
            new AccountSetAgeVerifiedRequest { ageVerified = true, ageGateVersion = "1" }
        );
        Assert.Equal(("KR", true, true), await Register("US"));
        // Only a code is taken; a name is refused even though the country is already set.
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
        // One visit to a run is enough to keep the account, as is agreeing to the terms or being
        // banned.
        if (done == "played")
            await account.Enter(0);
        if (done == "banned")
            await account.Server.SetStatus(account.Player.Identity.uid, AccountStatusValues.Banned);
        account.WaitDays(days);
        await account.Server.ForgetAbandonedGuests(TestContext.Current.CancellationToken);
        // An account is thrown away a day after its time is over, since the clock may have been ahead.
        account.WaitDays(1);
        await account.Server.ForgetAbandonedGuests(TestContext.Current.CancellationToken);
        // With nothing done, 31 and 1 days make 32 and the guest is new again; 29 and 1 make 30
        // and he is still known.
        Assert.Equal(isForgotten, (await account.Ask<BootstrapUserResponse>("gameAuthBootstrapUser")).created);
    }
}
