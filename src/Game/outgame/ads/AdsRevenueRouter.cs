/*
 * Turns what a network reports as the earnings of one advertisement into an impression event, with
 * its source, place, format and precision, and passes it to AirbridgeEventMirror.
 */
using OutGame.Analytics;

namespace OutGame.Ads;

/// <summary>Tells the <see cref="IAttributionService"/> what an advertisement has earned.</summary>
public static class AdsRevenueRouter
{
    const string Seen = AirbridgeEventMirror.ReservedNames + "adImpression";
    const double MicrosInOne = 1_000_000;

    public static void TrackPaid(string source, AdPlacement placement, AdFormat format, AdValue value)
    {
        // Zero or negative amounts send no event.
        if (value.Micros <= 0)
            return;
        // Micros are millionths: 2,500,000 is sent as 2.5. An empty currency is sent as USD.
        AirbridgeEventMirror.Track(
            Seen,
            [
                AnalyticsParam.Of("ad_platform", source),
                AnalyticsParam.Of("ad_placement", $"{placement}"),
                AnalyticsParam.Of("ad_format", $"{format}".ToLowerInvariant()),
                AnalyticsParam.Of("precision_type", value.Precision),
            ],
            new Dictionary<string, object>
            {
                ["value"] = value.Micros / MicrosInOne,
                ["currency"] = value.Currency.Length == 0 ? "USD" : value.Currency,
            }
        );
    }
}
