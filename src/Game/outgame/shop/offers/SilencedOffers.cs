using System.Globalization;
using Engine;

namespace OutGame.IAP;

/// <summary>Offers that the player doesn't want to see again today. They have their doors all the same.</summary>
static class SilencedOffers
{
    static string Account => LimitedPackageCampService.ResolveAccountScopeUid();

    /// <summary>The day by the player's own clock, since he has said "today".</summary>
    static string Today => Game.Current.Clock.GetLocalNow().ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    /// <param name="package">The id of a package, or the key of a bundle.</param>
    public static bool Has(string package) => LimitedPackagePopupPreferences.IsSuppressedToday(Account, package, Today);

    /// <summary>False when nobody has ever signed in, since such a choice belongs to an account.</summary>
    public static bool TryAdd(string package) =>
        LimitedPackagePopupPreferences.SuppressForToday(Account, package, Today);
}
