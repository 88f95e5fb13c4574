/*
 * Declares the requests that the game makes of its server about saved progress, runs, rewards and
 * tutorials, with no logic of its own. Each method returns a task and takes a CancellationToken
 * last, without a default, so every caller must decide what may end the wait. Larger inputs travel
 * in a request object, the others as plain arguments, several of them nullable, so an
 * implementation must cope with null there.
 */
namespace OutGame.Backend;

/// <summary>The player's progress, and what happens in his runs.</summary>
public interface ISaveBackendClient
{
    /// <summary>
    /// No account is passed, so the implementation must know by itself whose snapshot to ask for.
    /// </summary>
    Task<SaveSnapshotResponse> GetSnapshotAsync(CancellationToken ct);
    Task<SavePutCopyResponse> PutCopyAsync(SavePutCopyRequest request, CancellationToken ct);
    Task<SaveCheckpointResponse> CheckpointAsync(SaveCheckpointRequest request, CancellationToken ct);
    Task<RunValidateContinueResponse> ValidateContinueAsync(string? runId, CancellationToken ct);
    Task<RunAbortRoomInstantiateFailureResponse> AbortRoomInstantiateFailureAsync(
        RunAbortRoomInstantiateFailureRequest request,
        CancellationToken ct
    );
    /// <summary>
    /// Takes the same arguments as ConfirmRunClearV2Async and gives the same response type, so a
    /// caller can fall back to it without converting anything. Change both signatures together.
    /// </summary>
    Task<RunConfirmClearResponse> ConfirmRunClearAsync(
        string? runId,
        int clearedStageIndex,
        bool claimReward,
        int rewardMultiplier,
        CancellationToken ct
    );

    /// <summary>Asked first. A server that doesn't know this is asked by <see cref="ConfirmRunClearAsync"/>.</summary>
    Task<RunConfirmClearResponse> ConfirmRunClearV2Async(
        string? runId,
        int clearedStageIndex,
        bool claimReward,
        int rewardMultiplier,
        CancellationToken ct
    );

    Task<RunKeepClearResponse> KeepRunClearAsync(RunKeepClearRequest request, CancellationToken ct);
    Task<RunBeginEventAttemptResponse> BeginEventAttemptAsync(
        RunBeginEventAttemptRequest request,
        CancellationToken ct
    );
    /// <summary>
    /// Entry and refund of a paid event use the V2 types, which can't be exchanged with those of
    /// BeginEventAttemptAsync.
    /// </summary>
    Task<RunBeginEventAttemptV2Response> BeginPaidEventEntryAsync(
        RunBeginEventAttemptV2Request request,
        CancellationToken ct
    );
    Task<RunRefundEventAttemptV2Response> RefundPaidEventEntryAsync(
        RunRefundEventAttemptV2Request request,
        CancellationToken ct
    );
    Task<RunClaimEventRewardResponse> ClaimEventRewardAsync(
        string? attemptId,
        bool markCleared,
        int clearedCheckpointFloor,
        CancellationToken ct
    );
    Task<RunClaimClassicCheckpointCompensationResponse> ClaimClassicCheckpointCompensationAsync(CancellationToken ct);
    Task<RunClaimNormalStageFirstClearCompensationResponse> ClaimNormalStageFirstClearCompensationAsync(
        CancellationToken ct
    );
    Task<SpecialDungeonRewardBoostStatusResponse> GetSpecialDungeonRewardBoostStatusAsync(CancellationToken ct);
    /// <summary>
    /// A retry must repeat the idempotencyKey of the first try, since a new key would make it look
    /// like another death. Two strings and three ints stand side by side here, so swapped arguments
    /// still compile.
    /// </summary>
    Task<RunRecordDeathV3Response> RecordDeathAsync(
        string? runId,
        string? idempotencyKey,
        bool claimReward,
        int stageIndex,
        int clearedFloors,
        int rewardMultiplier,
        CancellationToken ct
    );
    Task<RunRecordClearResponse> RecordClearAsync(
        string? runId,
        int stageIndex,
        string? idempotencyKey,
        CancellationToken ct
    );
    Task<RunSubmitSessionReportResponse> SubmitSessionReportAsync(
        RunSubmitSessionReportRequest request,
        CancellationToken ct
    );
    /// <summary>
    /// Judging by the developers' variant below, a lower number doesn't count here, so a device
    /// that lags behind can send its own.
    /// </summary>
    Task<MergeHighestNormalStageClearedResponse> MergeHighestNormalStageClearedAsync(
        int highestNormalStageCleared,
        CancellationToken ct
    );

    /// <summary>For developers: a lower number counts, too.</summary>
    Task<MergeHighestNormalStageClearedResponse> SetHighestNormalStageClearedForDevCheatAsync(
        int highestNormalStageCleared,
        CancellationToken ct
    );

    Task<MergeServerProgressResponse> MergeServerProgressAsync(
        MergeServerProgressRequest request,
        CancellationToken ct
    );
    Task<ProgressRecordChapterClearResponse> RecordChapterClearAsync(
        int chapterIndex,
        string? runId,
        string? idempotencyKey,
        CancellationToken ct
    );
    /// <summary>
    /// The tutorial calls carry no value, so they can set a mark but not clear it. Only the death
    /// tutorial has a separate mark for its start.
    /// </summary>
    Task<TutorialSetDoneResponse> SetTutorialDoneAsync(CancellationToken ct);
    Task<TutorialSetDoneResponse> SetCampTutorialDoneAsync(CancellationToken ct);
    Task<TutorialSetDoneResponse> SetDeathTutorialStartedAsync(CancellationToken ct);
    Task<TutorialSetDoneResponse> SetDeathTutorialDoneAsync(CancellationToken ct);
    Task<TutorialSetDoneResponse> SetCampWakeUpTutorialDoneAsync(CancellationToken ct);
    Task<TutorialSetDoneResponse> SetHeroPickUpTutorialDoneAsync(CancellationToken ct);
    Task<TutorialSetDoneResponse> SetAstraContentUnlockTutorialDoneAsync(CancellationToken ct);
    Task<TutorialSetDoneResponse> SetKarmaTutorialDoneAsync(CancellationToken ct);
}
