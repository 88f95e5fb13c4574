/// <summary>Where the player lives.</summary>
public sealed class AccountSetCountryRequest
{
    public string country = "";
}

/// <summary>The country that is registered; the first one stays.</summary>
public sealed class AccountSetCountryResponse
{
    public string uid = "";
    public string registeredCountry = "";

    /// <summary>A country was registered before, and was kept.</summary>
    public bool alreadySet;
    public bool ageVerified;
}
