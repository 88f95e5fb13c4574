/// <summary>What the player has just come back from: it decides which offer he sees.</summary>
public sealed class IapLimitedOfferSyncRequest
{
    public bool equipmentWorkCompleted;
    public bool commerceWorkCompleted;
    public bool stepUpIntroEligible;
    public bool specialModeReturn;
    public bool ticketReplenishmentRequested;
    public string pickupReplenishmentBannerId = "";
    public string campEventId = "";
    public string sessionId = "";
    public string deathEventId = "";
    public bool isLegitimateCampReturn;
    public bool didNormalRunEnd;
    /// <summary>
    /// Narrows down didNormalRunEnd: false alone may also mean that no run has ended.
    /// </summary>
    public bool didNormalRunEndInDeath;
    /// <summary>
    /// 0 when not set, so read it together with didNormalRunEndInDeath.
    /// </summary>
    public int lastDeathStageNumber;
    public bool campWakeUpTutorialDone;
    public bool heroPickUpTutorialDone;
    public int highestNormalStageCleared;
    public bool epicEquipLimitedPackageEligible;
    public int runCount;
    /// <summary>
    /// Packages named here by id; an empty list holds nothing back.
    /// </summary>
    public List<string> suppressedPackageIds = [];
    public string appVersion = "";
}

public sealed class IapLimitedOfferSyncResponse
{
    public bool ProgressionPolicy;
    public bool Enabled;
    /// <summary>
    /// The server's clock in milliseconds. Measure FirstSeenAt and ExpiresAt of the offers against
    /// it, not against the device's clock.
    /// </summary>
    public long ServerTimeMs;
    public int CampReturnCount;

    /// <summary>How many offers may open by themselves.</summary>
    public int First24HourCap;
    public int LaterCap;
    /// <summary>
    /// Empty when no offer is named to open by itself.
    /// </summary>
    public string AutoPopupPackageId = "";
    public string AutoPopupSource = "";
    public string StarUpsellArm = "";
    public int ConfigRevision;
    public List<IapLimitedOfferStateFb> Offers = [];
}

public sealed class IapLimitedOfferStateFb
{
    public bool UnlimitedTime;
    public int PurchasedCount;
    public int LimitCount;
    public string PackageId = "";
    /// <summary>
    /// Compare it through LimitedOfferStatus.IsIn, which ignores letter case: "Active" and "active"
    /// are the same state, but a plain == would miss the first.
    /// </summary>
    public string Status = "";
    public bool Eligible;
    public bool ShowNew;
    public long FirstSeenAt;
    public long ExpiresAt;
    /// <summary>
    /// Look at UnlimitedTime first: for an offer without a time limit, a 0 here doesn't mean that
    /// it has run out.
    /// </summary>
    public long RemainingMs;
    public int RevivalCount;
    public bool ReminderEligible;
    public string RevivalTrigger = "";
}
