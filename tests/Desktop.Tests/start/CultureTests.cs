/*
 * Checks that Culture.BecomeNeutral makes numbers look the same everywhere and still leaves the
 * player's country to be read.
 */
using System.Globalization;
using Xunit;

public sealed class CultureTests
{
    /// <summary>Letters are written to countries, and some ask for a player's age.</summary>
    [Fact]
    public void Whoever_plays_in_Austria_still_does_when_numbers_look_the_same_everywhere()
    {
        CultureInfo own = CultureInfo.CurrentCulture;
        try
        {
            CultureInfo.CurrentCulture = new("de-AT");
            CultureInfo.CurrentCulture.ClearCachedData();
            Culture.BecomeNeutral();
            // Austrian rules would write "1,5".
            Assert.Equal(("AT", "1.5"), (RegionInfo.CurrentRegion.TwoLetterISORegionName, $"{1.5}"));
        }
        finally
        {
            (CultureInfo.CurrentCulture, CultureInfo.DefaultThreadCurrentCulture) = (own, null);
            // The region is cached, and later tests would still find Austria there.
            own.ClearCachedData();
        }
    }
}
