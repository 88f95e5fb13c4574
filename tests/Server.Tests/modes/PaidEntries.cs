/// <summary>What a device asks when its player enters a special mode and comes back.</summary>
static class PaidEntries
{
    /// <param name="price">How many keys the device expects to pay; left out, one for each reward.</param>
    public static Task<RunBeginEventAttemptV2Response> Begin(
        OneAccount account,
        string id,
        int multiplier = 1,
        int? price = null,
        int level = 1,
        string mode = "GoldenGhoul",
        bool isForAdvertisement = false
    ) =>
        account.Ask<RunBeginEventAttemptV2Response>(
            "gameRunBeginPaidEventEntry",
            new RunBeginEventAttemptV2Request
            {
                attemptId = id,
                mode = mode,
                level = level,
                rewardMultiplier = multiplier,
                expectedEntryCostType = mode == "Stardust" ? "rootKey" : "goldenKey",
                expectedEntryCostAmount = price ?? multiplier,
                entryViaDailyAdSlot = isForAdvertisement,
            }
        );

    /// <summary>
    /// The id alone tells the server which entry is meant, and it may be one that was never begun:
    /// the refund then cancels it in advance. The reason is the same for all tests.
    /// </summary>
    public static Task<RunRefundEventAttemptV2Response> Refund(OneAccount account, string id) =>
        account.Ask<RunRefundEventAttemptV2Response>(
            "gameRunRefundPaidEventEntry",
            new RunRefundEventAttemptV2Request { attemptId = id, reason = "failure" }
        );

    /// <summary>
    /// The request names neither mode nor level, so the server has to take them from the attempt
    /// that was begun under this id. The same call therefore serves paid entries and the old
    /// challenge. A floor matters only where checkpoints are paid; left at 0 it claims none. A fall
    /// is claimed with isWon false and the floor that was reached.
    /// </summary>
    public static Task<RunClaimEventRewardResponse> Claim(
        OneAccount account,
        string id,
        bool isWon = true,
        int floor = 0
    ) =>
        account.Ask<RunClaimEventRewardResponse>(
            "gameRunClaimEventReward",
            new RunClaimEventRewardRequest
            {
                attemptId = id,
                markCleared = isWon,
                clearedCheckpointFloor = floor,
            }
        );
}
