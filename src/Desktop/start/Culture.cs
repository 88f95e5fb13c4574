using System.Globalization;

/// <summary>
/// Numbers look the same on every machine. Code that shows a date asks for the player's language itself.
/// </summary>
static class Culture
{
    public static void BecomeNeutral()
    {
        // On Linux and macOS the culture is all that tells the player's country. .NET remembers the answer, so ask
        // before the culture changes.
        _ = RegionInfo.CurrentRegion;
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
    }
}
