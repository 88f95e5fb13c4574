namespace OutGame.Ads;

/// <summary>Where in the game an advertisement is shown. The telemetry gets these names.</summary>
public enum AdPlacement
{
    ShopMcReroll = 0,
    ShopKarmaReroll = 1,
    OptionBanner = 2,
    GameoverInterstitial = 3,
    SatietyCharge = 4,
    Revive = 5,
    DailySupplyBox = 6,
    EventModeEntry = 7,
}

public enum AdFormat
{
    Banner = 0,
    Interstitial = 1,

    /// <summary>The player gets something for watching the advertisement to its end.</summary>
    Rewarded = 2,
}
