using System.Globalization;
using Engine;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>In Korea nobody under 14 may join. Everywhere else nobody is asked.</summary>
public static class AgeGateController
{
    const string Korea = "KR",
        Version = "1";

    /// <summary>False when the player is too young.</summary>
    /// <exception cref="BackendCallException">The server can't be reached.</exception>
    /// <exception cref="BackendApiException">The server refused to answer.</exception>
    public static Task<bool> EnsurePassedAsync(GuestQuestion question) =>
        BackendFeatureFlags.UseAgeGate ? Ask(question) : Task.FromResult(true);

    /// <inheritdoc cref="EnsurePassedAsync"/>
    public static async Task<bool> Ask(GuestQuestion question)
    {
        string here = Country();
        AccountSetCountryResponse registered = await BackendClients.Account.SetCountryAsync(
            new() { country = here },
            CancellationToken.None
        );
        // Other servers may leave the country out, or write it in small letters.
        string country = registered.registeredCountry.Length > 0 ? registered.registeredCountry : here;
        if (registered.ageVerified || !string.Equals(country, Korea, StringComparison.OrdinalIgnoreCase))
            return true;
        var answer = new TaskCompletionSource<bool>();
        question.Ask(
            Get("age.question"),
            new(Get("age.adult"), Get("age.adult_info"), Get("age.adult"), () => answer.SetResult(true)),
            new(Get("age.minor"), Get("age.minor_info"), Get("age.minor"), () => answer.SetResult(false))
        );
        bool isOldEnough = await answer.Task;
        if (!isOldEnough)
            return false;
        AccountSetAgeVerifiedResponse verified = await BackendClients.Account.SetAgeVerifiedAsync(
            new() { ageVerified = true, ageGateVersion = Version },
            CancellationToken.None
        );
        return verified.ageVerified;
    }

    static string Get(string key) => Game.Of<Texts>().Get(key);

    /// <summary>The country of the system's region, or else one where its language is spoken.</summary>
    static string Country()
    {
        string region = RegionInfo.CurrentRegion.TwoLetterISORegionName;
        if (region is [>= 'A' and <= 'Z', >= 'A' and <= 'Z'] and not "IV")
            return region;
        return CultureInfo.InstalledUICulture.TwoLetterISOLanguageName switch
        {
            "ko" => Korea,
            "ja" => "JP",
            "zh" => "CN",
            _ => "US",
        };
    }
}
