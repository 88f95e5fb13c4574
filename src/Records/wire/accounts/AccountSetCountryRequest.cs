/// <summary>Where the player lives.</summary>
public sealed class AccountSetCountryRequest
{
    public string country = "";
}
