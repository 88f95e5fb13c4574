/*
 * Turns the arguments of each call into named parameters and hands them to LogMirroredEvent, which
 * adds the common ones, writes or queues the event, and passes it on to AirbridgeEventMirror.
 * Optional values go through the Given overloads, which yield an empty array for a missing value,
 * so the parameter is absent instead of being 0 or empty. The two tutorial methods also keep a
 * flag in the journal, so that each tells its pair of events once for each start of the program.
 */
namespace OutGame.Analytics;

/// <summary>The events between the title and the end of a run, with exactly what each of them tells.</summary>
public sealed partial class AnalyticsEventManager
{
    // Signing in.

    /// <param name="method">"guest", "google", "apple" or "debug"; "auto" without a press.</param>
    public void LogLoginAttempt(string method, bool isAuto) =>
        LogMirroredEvent(
            AnalyticsEvent.LoginAttempt,
            [AnalyticsParam.Of("method", method), AnalyticsParam.Of("is_auto", isAuto)]
        );

    /// <summary>
    /// The uid is marked so that it stays out of the attribution copy. In the written event
    /// LogEventAt recognises it by its name, AccountNumbers.Parameter, and puts the result of
    /// AccountNumbers.InPlaceOf there, so the parameter must keep that name.
    /// </summary>
    public void LogLogin(string method, bool isNewUser, string uid) =>
        LogMirroredEvent(
            AnalyticsEvent.Login,
            [
                AnalyticsParam.Of("method", method),
                AnalyticsParam.Of("is_new_user", isNewUser),
                AnalyticsParam.Of(AccountNumbers.Parameter, uid).AsFirebaseOnly(),
            ]
        );

    /// <param name="errorReason">One of <see cref="AnalyticsErrorReason"/>.</param>
    public void LogLoginFailure(string method, bool isAuto, string errorReason) =>
        LogMirroredEvent(
            AnalyticsEvent.LoginFailure,
            [
                AnalyticsParam.Of("method", method),
                AnalyticsParam.Of("is_auto", isAuto),
                AnalyticsParam.Of("error_reason", errorReason),
            ]
        );

    /// <summary>
    /// Both counts are written as the caller gives them, without a check. An empty abBucket is
    /// treated like null and left out.
    /// </summary>
    public void LogSessionInit(string uid, int launchCountToday, int launchCountTotal, string? abBucket = null) =>
        LogMirroredEvent(
            AnalyticsEvent.SessionInit,
            [
                AnalyticsParam.Of(AccountNumbers.Parameter, uid).AsFirebaseOnly(),
                AnalyticsParam.Of("launch_count_today", launchCountToday),
                AnalyticsParam.Of("launch_count_total", launchCountTotal),
                .. Given("ab_bucket", abBucket),
            ]
        );

    // First steps.

    public void LogOpeningBegin() => LogMirroredEvent(AnalyticsEvent.OpeningBegin);

    /// <summary>
    /// A duration of 0 is still written; only null leaves it out.
    /// </summary>
    public void LogOpeningComplete(double? durationSec = null) =>
        LogMirroredEvent(AnalyticsEvent.OpeningComplete, Given("duration_sec", durationSec));

    /// <summary>Only the first call since the start of the program tells anything.</summary>
    /// <param name="tutorialName">One of <see cref="AnalyticsTutorialName"/>.</param>
    public void LogTutorialFullBegin(string startStep, string tutorialName, int? stepTotal = null)
    {
        // The flag lives in the journal, which a game that begins anew in the same program keeps,
        // so a restart doesn't tell the tutorial again. It isn't saved to disk, so the next start
        // of the program can.
        if (Journal.WasTutorialBeginTold)
            return;
        // An empty startStep is left out although the argument is required, while tutorial_name is
        // there even when empty.
        AnalyticsParam[] parameters =
        [
            AnalyticsParam.Of("tutorial_name", tutorialName),
            .. Given("start_step", startStep),
            .. Given("step_total", stepTotal),
        ];
        // Both names get the same array. LogEventAt builds its own list from it, so the first call
        // leaves it unchanged for the second.
        LogMirroredEvent(AnalyticsEvent.TutorialBegin, parameters);
        LogMirroredEvent(AnalyticsEvent.TutorialFullBegin, parameters);
        // LogEventAt catches its own failures, so the flag is set even when writing failed, and
        // the event isn't tried again.
        Journal.WasTutorialBeginTold = true;
    }

    /// <inheritdoc cref="LogTutorialFullBegin"/>
    /// <param name="completionSource">"game_manager_set_tutorial_done" or "portal_set_tutorial_done".</param>
    public void LogTutorialFullComplete(
        string completionSource,
        bool serverChanged,
        int? serverAttempt = null,
        string tutorialName = AnalyticsTutorialName.Onboarding
    )
    {
        // This flag is separate from the one for the beginning, so a completion is told even when
        // no beginning was told in this run of the program.
        if (Journal.WasTutorialCompleteTold)
            return;
        // A server_changed of false is written as 0, whereas an unknown server_attempt is missing
        // altogether.
        AnalyticsParam[] parameters =
        [
            AnalyticsParam.Of("tutorial_name", tutorialName),
            AnalyticsParam.Of("completion_source", completionSource),
            AnalyticsParam.Of("server_changed", serverChanged),
            .. Given("server_attempt", serverAttempt),
        ];
        // Told under two names like the beginning, with one set of parameters.
        LogMirroredEvent(AnalyticsEvent.TutorialComplete, parameters);
        LogMirroredEvent(AnalyticsEvent.TutorialFullComplete, parameters);
        Journal.WasTutorialCompleteTold = true;
    }

    // In the camp.

    public void LogCampEnter(
        bool isTutorialCompleted,
        double? timeTitleToCampSec = null,
        double? firebaseInitMs = null,
        double? cloudsaveSyncMs = null,
        string? lastCompletedTutorialStep = null,
        int? completedStepCount = null
    )
    {
        // Callers may have done this before. Only the first time counts.
        RecordCampTime();
        // The times come from the arguments and aren't read from the journal here. A caller who
        // wants them has to call RecordCampTime first and then the getters, which give null while
        // an end is unknown, and null leaves the parameter out.
        LogMirroredEvent(
            AnalyticsEvent.CampEnter,
            [
                AnalyticsParam.Of("is_tutorial_completed", isTutorialCompleted),
                .. Given("time_title_to_camp_sec", timeTitleToCampSec),
                .. Given("boot_firebase_init_ms", firebaseInitMs),
                .. Given("cloudsave_sync_ms", cloudsaveSyncMs),
                .. Given("last_completed_tutorial_step", lastCompletedTutorialStep),
                .. Given("completed_step_count", completedStepCount),
            ]
        );
    }

    /// <summary>
    /// A blessing that wasn't obtained is told too, with is_obtained as 0. An empty blessingName
    /// leaves that parameter out.
    /// </summary>
    public void LogShrineBlessingObtained(
        bool isObtained,
        string blessingName,
        int? blessingId = null,
        bool? isFirstInCamp = null
    ) =>
        LogMirroredEvent(
            AnalyticsEvent.ShrineBlessingObtained,
            [
                AnalyticsParam.Of("is_obtained", isObtained),
                .. Given("blessing_name", blessingName),
                .. Given("blessing_id", blessingId),
                .. Given("is_first_in_camp", isFirstInCamp),
            ]
        );

    /// <summary>
    /// The type goes through Of and not Given, so an empty one is still written, as an empty value.
    /// </summary>
    public void LogCharacterSelect(string characterType) =>
        LogMirroredEvent(AnalyticsEvent.CharacterSelect, [AnalyticsParam.Of("character_type", characterType)]);

    /// <summary>
    /// It has no parameters of its own, but LogEventAt still adds the common ones.
    /// </summary>
    public void LogHazelRoomEnter() => LogMirroredEvent(AnalyticsEvent.HazelRoomEnter);

    public void LogReincarnation() => LogMirroredEvent(AnalyticsEvent.Reincarnation);

    // A run.

    /// <param name="levelName">The stage's type.</param>
    /// <param name="stageIdentity">Left out where no stage of the campaign is played.</param>
    public void LogLevelStart(
        string levelName,
        string? gameMode = null,
        AnalyticsStageIdentity stageIdentity = default
    ) =>
        LogMirroredEvent(
            AnalyticsEvent.LevelStart,
            [
                AnalyticsParam.Of("level_name", levelName),
                .. Given("game_mode", gameMode),
                .. stageIdentity.ToParameters(),
            ]
        );

    /// <param name="cause">"combat_defeat", or null after a victory.</param>
    public void LogLevelEnd(
        string levelName,
        bool success,
        string? gameMode = null,
        string? cause = null,
        AnalyticsStageIdentity stageIdentity = default
    ) =>
        LogMirroredEvent(
            AnalyticsEvent.LevelEnd,
            [
                AnalyticsParam.Of("level_name", levelName),
                AnalyticsParam.Of("success", success),
                .. Given("game_mode", gameMode),
                .. Given("cause", cause),
                .. stageIdentity.ToParameters(),
            ]
        );

    // What isn't there is left out.

    static AnalyticsParam[] Given(string name, string? value) =>
        string.IsNullOrEmpty(value) ? [] : [AnalyticsParam.Of(name, value)];

    /// <summary>
    /// Null gives an empty array, which the spread in the callers turns into nothing. Zero is a
    /// known value: Given("duration_sec", 0.0) gives one parameter.
    /// </summary>
    static AnalyticsParam[] Given(string name, double? value) =>
        value is { } known ? [AnalyticsParam.Of(name, known)] : [];

    /// <summary>
    /// Without this overload an int? would convert to double? and the value would be written as a
    /// Double instead of a Long.
    /// </summary>
    static AnalyticsParam[] Given(string name, int? value) =>
        value is { } known ? [AnalyticsParam.Of(name, known)] : [];

    /// <summary>
    /// False is known and gives a parameter of 0; only null is left out. Readers can thus tell "no"
    /// from "not known".
    /// </summary>
    static AnalyticsParam[] Given(string name, bool? value) =>
        value is { } known ? [AnalyticsParam.Of(name, known)] : [];
}
