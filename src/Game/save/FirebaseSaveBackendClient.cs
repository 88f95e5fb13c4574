/*
 * Sends the game's save, run, progress and tutorial calls to server functions, each picked by a
 * name in a string. A public method puts its arguments into a request, or takes one that the
 * caller has filled, and hands it with the cancellation token to the inherited Post, whose task it
 * returns without awaiting it. The class declares no fields that change, so the order of calls is
 * left to the caller. Only the snapshot call has a header of its own, which the constructor
 * registers and NameOfSave fills.
 */
using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseSaveBackendClient : BackendClient, ISaveBackendClient
{
    /// <summary>
    /// Shared by the constructor and GetSnapshotAsync, because the header is registered under the
    /// function's name. If the two names differed, the snapshot would be requested without it.
    /// </summary>
    const string Snapshot = "saveGetSnapshot";

    /// <summary>
    /// Hands over NameOfSave itself and not its result, since the account and the local save can
    /// change after this object is built. A string worked out here would stay as it was.
    /// </summary>
    public FirebaseSaveBackendClient(FirebaseHttpClient? http = null)
        : base(http) => Http.AddHeader(Snapshot, "X-Game-Save", NameOfSave);

    /// <summary>
    /// Has no body. What the client already holds is told by the header alone.
    /// </summary>
    public Task<SaveSnapshotResponse> GetSnapshotAsync(CancellationToken ct) =>
        Post<SaveSnapshotResponse>(Snapshot, null, ct);

    /// <summary>
    /// The request goes out as the caller filled it. This holds for the other methods that take a
    /// whole request too: null ids and negative numbers are replaced only where a method builds the
    /// request itself.
    /// </summary>
    public Task<SavePutCopyResponse> PutCopyAsync(SavePutCopyRequest request, CancellationToken ct) =>
        Post<SavePutCopyResponse>("savePutCopy", request, ct);

    public Task<SaveCheckpointResponse> CheckpointAsync(SaveCheckpointRequest request, CancellationToken ct) =>
        Post<SaveCheckpointResponse>("saveCheckpoint", request, ct);

    /// <summary>
    /// A missing run is sent as an empty id, so the server can't tell null from "" here.
    /// </summary>
    public Task<RunValidateContinueResponse> ValidateContinueAsync(string? runId, CancellationToken ct) =>
        Post<RunValidateContinueResponse>(
            "runValidateContinue",
            new RunValidateContinueRequest { runId = runId ?? "" },
            ct
        );

    public Task<RunAbortRoomInstantiateFailureResponse> AbortRoomInstantiateFailureAsync(
        RunAbortRoomInstantiateFailureRequest request,
        CancellationToken ct
    ) => Post<RunAbortRoomInstantiateFailureResponse>("runAbortRoomInstantiateFailure", request, ct);

    /// <summary>
    /// Differs from ConfirmRunClearV2Async in the function it calls and in sending an empty
    /// version. Both fill the rest through ClearRequest.
    /// </summary>
    public Task<RunConfirmClearResponse> ConfirmRunClearAsync(
        string? runId,
        int clearedStageIndex,
        bool claimReward,
        int rewardMultiplier,
        CancellationToken ct
    ) =>
        Post<RunConfirmClearResponse>(
            "gameRunConfirmBasicClear",
            ClearRequest(runId, clearedStageIndex, claimReward, rewardMultiplier, ""),
            ct
        );

    /// <summary>
    /// Sends the version of the running game along with the same values as ConfirmRunClearAsync.
    /// </summary>
    public Task<RunConfirmClearResponse> ConfirmRunClearV2Async(
        string? runId,
        int clearedStageIndex,
        bool claimReward,
        int rewardMultiplier,
        CancellationToken ct
    ) =>
        Post<RunConfirmClearResponse>(
            "gameRunConfirmClear",
            ClearRequest(runId, clearedStageIndex, claimReward, rewardMultiplier, Application.Version),
            ct
        );

    public Task<RunKeepClearResponse> KeepRunClearAsync(RunKeepClearRequest request, CancellationToken ct) =>
        Post<RunKeepClearResponse>("gameRunKeepClear", request, ct);

    public Task<RunBeginEventAttemptResponse> BeginEventAttemptAsync(
        RunBeginEventAttemptRequest request,
        CancellationToken ct
    ) => Post<RunBeginEventAttemptResponse>("runBeginEventAttempt", request, ct);

    public Task<RunBeginEventAttemptV2Response> BeginPaidEventEntryAsync(
        RunBeginEventAttemptV2Request request,
        CancellationToken ct
    ) => Post<RunBeginEventAttemptV2Response>("gameRunBeginPaidEventEntry", request, ct);

    /// <summary>
    /// Has to be called by whoever began the entry. BeginPaidEventEntryAsync doesn't come here when
    /// its own call fails.
    /// </summary>
    public Task<RunRefundEventAttemptV2Response> RefundPaidEventEntryAsync(
        RunRefundEventAttemptV2Request request,
        CancellationToken ct
    ) => Post<RunRefundEventAttemptV2Response>("gameRunRefundPaidEventEntry", request, ct);

    /// <summary>
    /// A floor below 0 is sent as 0, so -1 for "none cleared" arrives as 0, and a null attempt as
    /// an empty id.
    /// </summary>
    public Task<RunClaimEventRewardResponse> ClaimEventRewardAsync(
        string? attemptId,
        bool markCleared,
        int clearedCheckpointFloor,
        CancellationToken ct
    ) =>
        Post<RunClaimEventRewardResponse>(
            "gameRunClaimEventReward",
            new RunClaimEventRewardRequest
            {
                attemptId = attemptId ?? "",
                markCleared = markCleared,
                clearedCheckpointFloor = Math.Max(0, clearedCheckpointFloor),
            },
            ct
        );

    public Task<RunClaimClassicCheckpointCompensationResponse> ClaimClassicCheckpointCompensationAsync(
        CancellationToken ct
    ) => Post<RunClaimClassicCheckpointCompensationResponse>("runClaimClassicCheckpointCompensation", null, ct);

    /// <summary>
    /// Unlike the claim for classic checkpoints, which has no body, this one tells the server the
    /// game's version.
    /// </summary>
    public Task<RunClaimNormalStageFirstClearCompensationResponse> ClaimNormalStageFirstClearCompensationAsync(
        CancellationToken ct
    ) =>
        Post<RunClaimNormalStageFirstClearCompensationResponse>(
            "gameRunClaimNormalStageFirstClearCompensation",
            new RunClaimNormalStageFirstClearCompensationRequest { appVersion = Application.Version },
            ct
        );

    public Task<SpecialDungeonRewardBoostStatusResponse> GetSpecialDungeonRewardBoostStatusAsync(
        CancellationToken ct
    ) =>
        Post<SpecialDungeonRewardBoostStatusResponse>(
            "specialDungeonGetRewardBoostStatus",
            new SpecialDungeonRewardBoostStatusRequest { appVersion = Application.Version },
            ct
        );

    /// <summary>
    /// Brings the numbers into range before they are sent: a stage of -1 and floors of -1 become 0,
    /// and a multiplier of 0 becomes 1. The idempotency key is the caller's. None is made here, so
    /// a repeated call carries the same key only if the caller passes it again.
    /// </summary>
    public Task<RunRecordDeathV3Response> RecordDeathAsync(
        string? runId,
        string? idempotencyKey,
        bool claimReward,
        int stageIndex,
        int clearedFloors,
        int rewardMultiplier,
        CancellationToken ct
    ) =>
        Post<RunRecordDeathV3Response>(
            "gameRunRecordDeath",
            new RunRecordDeathV3Request
            {
                runId = runId ?? "",
                idempotencyKey = idempotencyKey ?? "",
                claimReward = claimReward,
                stageIndex = Math.Max(0, stageIndex),
                clearedFloors = Math.Max(0, clearedFloors),
                rewardMultiplier = Math.Max(1, rewardMultiplier),
            },
            ct
        );

    /// <summary>
    /// Only the two ids are adjusted, from null to empty. The stage index is sent as given, without
    /// the lower limit that RecordDeathAsync applies.
    /// </summary>
    public Task<RunRecordClearResponse> RecordClearAsync(
        string? runId,
        int stageIndex,
        string? idempotencyKey,
        CancellationToken ct
    ) =>
        Post<RunRecordClearResponse>(
            "gameRunRecordClear",
            new RunRecordClearRequest
            {
                runId = runId ?? "",
                stageIndex = stageIndex,
                idempotencyKey = idempotencyKey ?? "",
            },
            ct
        );

    public Task<RunSubmitSessionReportResponse> SubmitSessionReportAsync(
        RunSubmitSessionReportRequest request,
        CancellationToken ct
    ) => Post<RunSubmitSessionReportResponse>("gameRunSubmitClientSessionReport", request, ct);

    /// <summary>
    /// Leaves devCheatSetAuthority unset, which is all that separates it from the cheat below.
    /// </summary>
    public Task<MergeHighestNormalStageClearedResponse> MergeHighestNormalStageClearedAsync(
        int highestNormalStageCleared,
        CancellationToken ct
    ) => MergeHighest(new() { highestNormalStageCleared = highestNormalStageCleared }, ct);

    /// <summary>
    /// Calls the same server function as the normal merge, with the flag set. Keep it out of
    /// ordinary progress.
    /// </summary>
    public Task<MergeHighestNormalStageClearedResponse> SetHighestNormalStageClearedForDevCheatAsync(
        int highestNormalStageCleared,
        CancellationToken ct
    ) => MergeHighest(new() { highestNormalStageCleared = highestNormalStageCleared, devCheatSetAuthority = true }, ct);

    public Task<MergeServerProgressResponse> MergeServerProgressAsync(
        MergeServerProgressRequest request,
        CancellationToken ct
    ) => Post<MergeServerProgressResponse>("saveMergeServerProgress", request, ct);

    /// <summary>
    /// The chapter index is sent unchanged, while a null run or key becomes empty.
    /// </summary>
    public Task<ProgressRecordChapterClearResponse> RecordChapterClearAsync(
        int chapterIndex,
        string? runId,
        string? idempotencyKey,
        CancellationToken ct
    ) =>
        Post<ProgressRecordChapterClearResponse>(
            "progressRecordChapterClear",
            new ProgressRecordChapterClearRequest
            {
                chapterIndex = chapterIndex,
                runId = runId ?? "",
                idempotencyKey = idempotencyKey ?? "",
            },
            ct
        );

    /// <summary>
    /// The tutorial calls have no body and share one response type, so the function's name alone
    /// says which step is meant. A mixed-up name would still compile and report another step.
    /// </summary>
    public Task<TutorialSetDoneResponse> SetTutorialDoneAsync(CancellationToken ct) =>
        Post<TutorialSetDoneResponse>("tutorialSetDone", null, ct);

    public Task<TutorialSetDoneResponse> SetCampTutorialDoneAsync(CancellationToken ct) =>
        Post<TutorialSetDoneResponse>("tutorialSetCampDone", null, ct);

    /// <summary>
    /// Start and end of the death tutorial are reported by separate calls. This one doesn't imply
    /// the other.
    /// </summary>
    public Task<TutorialSetDoneResponse> SetDeathTutorialStartedAsync(CancellationToken ct) =>
        Post<TutorialSetDoneResponse>("tutorialSetDeathStarted", null, ct);

    public Task<TutorialSetDoneResponse> SetDeathTutorialDoneAsync(CancellationToken ct) =>
        Post<TutorialSetDoneResponse>("tutorialSetDeathDone", null, ct);

    public Task<TutorialSetDoneResponse> SetCampWakeUpTutorialDoneAsync(CancellationToken ct) =>
        Post<TutorialSetDoneResponse>("tutorialSetCampWakeUpDone", null, ct);

    public Task<TutorialSetDoneResponse> SetHeroPickUpTutorialDoneAsync(CancellationToken ct) =>
        Post<TutorialSetDoneResponse>("tutorialSetHeroPickUpDone", null, ct);

    public Task<TutorialSetDoneResponse> SetAstraContentUnlockTutorialDoneAsync(CancellationToken ct) =>
        Post<TutorialSetDoneResponse>("tutorialSetAstraContentUnlockDone", null, ct);

    public Task<TutorialSetDoneResponse> SetKarmaTutorialDoneAsync(CancellationToken ct) =>
        Post<TutorialSetDoneResponse>("tutorialSetKarmaDone", null, ct);

    /// <summary>
    /// The server sends only what the named save lacks. A save of another account isn't named, so everything comes.
    /// </summary>
    static string? NameOfSave() =>
        SaveLoadDataManager.Instance.IsLocalOwnedBy(AuthRuntimeContext.Uid)
            ? SaveLoadDataManager.Instance.Local.serverCopy.ToString()
            : null;

    /// <summary>
    /// Keeps both ways of confirming a clear alike. The multiplier is at least 1, so 0 or -3 is
    /// sent as 1 and 2 stays 2, while the stage index isn't limited.
    /// </summary>
    static RunConfirmClearRequest ClearRequest(
        string? runId,
        int clearedStageIndex,
        bool claimReward,
        int rewardMultiplier,
        string appVersion
    ) =>
        new()
        {
            runId = runId ?? "",
            clearedStageIndex = clearedStageIndex,
            claimReward = claimReward,
            rewardMultiplier = Math.Max(1, rewardMultiplier),
            appVersion = appVersion,
        };

    /// <summary>
    /// Holds the function's name once for both callers, which differ only in the request they
    /// build.
    /// </summary>
    Task<MergeHighestNormalStageClearedResponse> MergeHighest(
        MergeHighestNormalStageClearedRequest request,
        CancellationToken ct
    ) => Post<MergeHighestNormalStageClearedResponse>("saveMergeHighestNormalStageCleared", request, ct);
}
