namespace Server;

/// <summary>Stores the player's country and age check, for countries whose laws require them.</summary>
static class Ages
{
    [Function("accountSetCountry")]
    static AccountSetCountryResponse SetCountry(Account account, AccountSetCountryRequest asked)
    {
        if (asked.country is not [>= 'A' and <= 'Z', >= 'A' and <= 'Z'])
            throw new RefusedException("INVALID_ARGUMENT", "A country has two capital letters.");
        AccountProfile profile = account.Get<AccountProfile>();
        bool isKnown = profile.country.Length > 0;
        // The country can't be changed later, or a player who is too young could simply choose another one.
        if (!isKnown)
            profile.country = asked.country;
        return new()
        {
            uid = account.Id,
            registeredCountry = profile.country,
            alreadySet = isKnown,
            ageVerified = profile.isOldEnough,
        };
    }

    [Function("accountSetAgeVerified")]
    static AccountSetAgeVerifiedResponse SetAgeVerified(Account account, AccountSetAgeVerifiedRequest asked)
    {
        AccountProfile profile = account.Get<AccountProfile>();
        profile.isOldEnough |= asked.ageVerified;
        return new()
        {
            uid = account.Id,
            ageVerified = profile.isOldEnough,
            ageGateVersion = asked.ageGateVersion,
        };
    }
}
