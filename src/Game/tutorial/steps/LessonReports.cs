using OutGame.Analytics;

/// <summary>Reports when a lesson begins, and when and how it ends, each only once.</summary>
sealed class LessonReports(TutorialManager lessons)
{
    /// <summary>
    /// All steps of a new player in their order. The reports contain their places, so this never changes: newer lessons
    /// are reported without a place.
    /// </summary>
    static readonly IReadOnlyList<TutorialStepType> _way =
    [
        TutorialStepType.WakeUp,
        TutorialStepType.BreakObstacle,
        TutorialStepType.AfterBreakObstacle,
        TutorialStepType.EnemyEncounter,
        TutorialStepType.AfterDodge,
        TutorialStepType.AfterEnemyKill,
        TutorialStepType.SkillActive,
        TutorialStepType.AfterFloorClear,
        TutorialStepType.WakeUp2,
        TutorialStepType.Alter,
        TutorialStepType.Bless,
        TutorialStepType.Pickaxe,
        TutorialStepType.AfterPickaxe,
        TutorialStepType.Bless2,
        TutorialStepType.AfterBless2,
        TutorialStepType.Floor2Arrival,
        TutorialStepType.AlterActive,
        TutorialStepType.Floor3Arrival,
        TutorialStepType.Floor3Clear,
        TutorialStepType.Karma,
        TutorialStepType.AfterKarma,
        TutorialStepType.UnlockCurseSlot,
        TutorialStepType.BingoComplete,
        TutorialStepType.Floor4Clear,
        TutorialStepType.Floor5Arrival,
        TutorialStepType.Floor6Arrival,
        TutorialStepType.Floor6Clear,
        TutorialStepType.CampArrival,
    ];

    double _startedAt;

    /// <summary>The step that was reported as begun, but not yet as ended.</summary>
    TutorialStepType _told;

    public void Begin(TutorialStepType step)
    {
        (_startedAt, _told) = (lessons.Clock.RealTime, step);
        Tell(step, "begin");
        if (step == TutorialStepType.WakeUp && !SaveLoadDataManager.Instance.Server.tutorialDone)
            AnalyticsEventManager.Instance.LogTutorialFullBegin(
                nameof(TutorialStepType.WakeUp),
                AnalyticsTutorialName.Onboarding,
                _way.Count
            );
    }

    /// <summary>Does nothing for a step that has ended before.</summary>
    public void End(bool isCompleted)
    {
        if (_told == TutorialStepType.None)
            return;
        Tell(_told, isCompleted ? "completed" : "interrupted", lessons.Clock.RealTime - _startedAt);
        _told = TutorialStepType.None;
    }

    static void Tell(TutorialStepType step, string status, double? seconds = null)
    {
        int place = PlaceOf(step);
        List<AnalyticsParam> told =
        [
            AnalyticsParam.Of(
                "tutorial_name",
                place > 0 ? AnalyticsTutorialName.Onboarding : AnalyticsTutorialName.Other
            ),
            AnalyticsParam.Of("tutorial_type", $"{step}"),
            AnalyticsParam.Of("step_key", $"{step}"),
            AnalyticsParam.Of("coroutine_name", NameOf(step)),
            AnalyticsParam.Of("step_status", status),
        ];
        if (place > 0)
            told.AddRange([
                AnalyticsParam.Of("step_index", place),
                AnalyticsParam.Of("step_total", _way.Count),
                AnalyticsParam.Of("progress_label", $"{place}/{_way.Count}"),
            ]);
        if (seconds is { } lasted)
            told.Add(AnalyticsParam.Of("duration_seconds", (float)lasted));
        AnalyticsEventManager.Instance.LogMirroredEvent(AnalyticsEvent.TutorialProgress, [.. told]);
    }

    /// <summary>The place of a step, counted from 1; 0 for steps that aren't part of that order.</summary>
    static int PlaceOf(TutorialStepType step)
    {
        for (int i = 0; i < _way.Count; i++)
            if (_way[i] == step)
                return i + 1;
        return 0;
    }

    /// <summary>Some steps are reported under the name of a shared sequence. These names never change either.</summary>
    static string NameOf(TutorialStepType step) =>
        step switch
        {
            TutorialStepType.AfterPickaxe
            or TutorialStepType.AfterBless2
            or TutorialStepType.AfterKarma
            or TutorialStepType.Floor3Clear
            or TutorialStepType.Floor4Clear
            or TutorialStepType.Floor6Clear => "RunDefaultSequence",
            TutorialStepType.ClearRoom_NotUse => "RunClearRoomSequence",
            _ => $"Run{step}Sequence",
        };
}
