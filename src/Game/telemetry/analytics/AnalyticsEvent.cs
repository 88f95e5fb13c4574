/*
 * Holds the names under which events are written, as constants that callers hand to
 * AnalyticsEventManager.LogMirroredEvent. That method refuses names on its blocked list and names
 * with the prefix reserved by AirbridgeEventMirror, so a new constant must stay clear of both or
 * its event is dropped with a warning. The sign-in, tutorial, camp and level names go out through
 * methods of the manager that fix their parameters. The pass and package names are reached through
 * AnalyticsPurchaseMilestoneCatalog, which picks one by product id.
 */
namespace OutGame.Analytics;

/// <summary>All that can be told to have happened, but for what <see cref="RtEvent"/> lists.</summary>
public static class AnalyticsEvent
{
    // From the title to the end of a run.
    public const string Login = "login";
    public const string LoginAttempt = "login_attempt";
    /// <summary>
    /// Carries the reason in error_reason, with a value from AnalyticsErrorReason.
    /// </summary>
    public const string LoginFailure = "login_failure";
    public const string SessionInit = "session_init";
    /// <summary>
    /// Written by EndSession, which takes the time in the background off the engagement time: 600
    /// seconds in all with 120 away give 480.
    /// </summary>
    public const string SessionEnd = "session_end";
    /// <summary>
    /// One call of LogTutorialFullBegin writes this and TutorialFullBegin with the same parameters,
    /// so adding the two up counts a player twice. The two names for completion are paired the same
    /// way.
    /// </summary>
    public const string TutorialBegin = "tutorial_begin";
    public const string TutorialComplete = "tutorial_complete";
    public const string TutorialFullBegin = "tutorial_full_begin";
    public const string TutorialFullComplete = "tutorial_full_complete";
    public const string TutorialProgress = "tutorial_progress";
    public const string CampEnter = "camp_enter";
    public const string OpeningBegin = "opening_begin";
    public const string OpeningComplete = "opening_complete";
    public const string CharacterSelect = "character_select";
    /// <summary>
    /// Despite the name, it is also told with is_obtained as 0, so count by that parameter and not
    /// by the event alone.
    /// </summary>
    public const string ShrineBlessingObtained = "shrine_blessing_obtained";
    public const string HazelRoomEnter = "hazel_room_enter";
    public const string Reincarnation = "reincarnation";
    public const string Revive = "revive";
    public const string LevelStart = "level_start";
    public const string LevelEnd = "level_end";
    public const string StageProgress = "stage_progress";
    public const string ChapterComplete = "chapter_complete";
    public const string CampaignDetails = "campaign_details";

    // Offers, ads and purchases.
    public const string AdRewardedShown = "ad_rewarded_shown";
    public const string AdRewardedCompleted = "ad_rewarded_completed";
    public const string AdRewardedUnavailable = "ad_rewarded_unavailable";
    public const string AdInterstitialShown = "ad_interstitial_shown";
    /// <summary>
    /// LogMirroredEvent compares with this name and writes the event without passing it to
    /// AirbridgeEventMirror.
    /// </summary>
    public const string IapPurchaseVerified = "iap_purchase_verified";
    public const string LimitedOfferEvent = "limited_offer_event";
    public const string LimitedOfferImpression = "limited_offer_impression";
    public const string LimitedOfferOpen = "limited_offer_open";
    public const string PassRewardClaim = "pass_reward_claim";
    /// <summary>
    /// From here to LimitedPackage the names mix upper and lower case. The case is part of the
    /// name, so changing it makes a different event.
    /// </summary>
    public const string LevelPass = "Level_Pass";
    public const string StagePass = "Stage_Pass";
    public const string EquipmentPass = "Equipment_Pass";
    public const string HiddenMinePass = "HiddenMine_Pass";
    /// <summary>
    /// Three membership products share this name, so it doesn't tell which of them was bought.
    /// </summary>
    public const string PremiumMonthly = "Premium_Monthly";
    public const string DailyEquipmentPackage = "Daily_Equipment_Package";
    public const string DailyGoldenGhoulPackage = "Daily_GoldenGhoul_Package";
    public const string DailySatietyPackage = "Daily_Satiety_Package";
    public const string WeeklyWhetstonePackage = "Weekly_Whetstone_Package";
    public const string WeeklyPhantomstonePackage = "Weekly_Phantomstone_Package";
    public const string WeeklyCrystalstonePackage = "Weekly_Crystalstone_Package";
    public const string MonthlyCrystalstonePackage = "Monthly_Crystalstone_Package";
    /// <summary>
    /// Stands for any product id that begins with the catalog's prefix for limited packages and
    /// isn't listed there itself.
    /// </summary>
    public const string LimitedPackage = "Limited_Package";

    // Where a start stalls.
    public const string RetryUiShown = "retry_ui_shown";
    public const string RetryClicked = "retry_clicked";
    public const string RetryActionResult = "retry_action_result";
    public const string StartupGateResult = "startup_gate_result";
    public const string ManualSignInReady = "manual_sign_in_ready";
    public const string AuthTimeout = "auth_timeout";
    public const string DeferredGuestEntry = "deferred_guest_entry";
    public const string GuestAuthBackgroundResult = "guest_auth_background_result";
    public const string DeferredCampSessionGateResult = "deferred_camp_session_gate_result";
    public const string AuthBootstrapResult = "auth_bootstrap_result";
    public const string PreviousAuthAbandoned = "previous_auth_abandoned";
    public const string InternetDisconnectRestart = "internet_disconnect_restart";
    public const string InternetRequiredShown = "internet_required_shown";
    public const string GameBootstrapWait = "game_bootstrap_wait";
    public const string CoverStaleRecover = "cover_stale_recover";
}
