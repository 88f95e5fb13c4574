using System.Globalization;

/// <summary>Numbers look the same on every machine; dates ask for the player's language themselves.</summary>
static class Culture
{
    public static void BecomeNeutral()
    {
        // Linux and Macs know the player's country only by the culture. .NET remembers the answer, so it is asked
        // before that is gone.
        _ = RegionInfo.CurrentRegion;
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
    }
}
