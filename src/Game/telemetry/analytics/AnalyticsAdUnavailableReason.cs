namespace OutGame.Analytics;

/// <summary>Why there was no ad: the "reason" of <see cref="AnalyticsEvent.AdRewardedUnavailable"/>.</summary>
public static class AnalyticsAdUnavailableReason
{
    public const string SdkNotReady = "sdk_not_ready";
    public const string NoFill = "no_fill";
    public const string LoadTimeout = "load_timeout";
    public const string CannotShow = "cannot_show";
}
