namespace OutGame.IAP;

/// <summary>What players are told when nothing was bought, or nobody knows yet.</summary>
static class StoreMessages
{
    public const string NotForSale = "iap_product_unavailable",
        NoProduct = "iap_invalid_product_info",
        NoPass = "iap_pass_info_missing";
    public const string StillOpen = "iap_purchase_already_in_progress",
        NotOpen = "iap_init_not_complete_retry",
        NotPaid = "UI_PurchaseFailed_Info";
    public const string CheckFailed = "iap_verify_failed_retry",
        Unreachable = "iap_verify_network_error",
        Unknown = "iap_verify_unknown_error";
    public const string OfOther = "iap_rejected_other_uid",
        NoSinglePass = "iap_battle_pass_verify_failed";
    public const string PreflightFailed = "iap_preflight_failed_retry";

    /// <param name="status">Of an account that may not buy anything.</param>
    public static string BlockedFor(string status) => "account_iap_blocked_" + status;
}
