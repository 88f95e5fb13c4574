using System.Globalization;

namespace Server;

/// <summary>What is sold for money. There is nothing yet.</summary>
static class Packages
{
    [Function("gameIapGetPackagePurchaseAvailability")]
    static IapPackagePurchaseAvailabilityResponse GetAvailability(Account account, IapPackagePurchaseAvailabilityRequest asked) => new() { ServerTimeUtc = account.Now.UtcDateTime.ToString("O", CultureInfo.InvariantCulture) };
}
