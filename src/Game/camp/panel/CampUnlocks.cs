using OutGame.IAP;

/// <summary>Says which doors of the camp a player has, by his lessons and the stages that he has cleared.</summary>
public static class CampUnlocks
{
    /// <summary>Stages count from 0.</summary>
    internal const int AstraContentUnlockStageIndex = 0,
        ExchangeUnlockStageIndex = 1,
        Stage3ContentUnlockStageIndex = 2,
        Stage5StoneCampUnlockStageIndex = 4;

    internal static int HighestCleared => Save.Server.highestNormalStageCleared;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static TutorialManager Lessons => TutorialManager.Instance;
    static bool IsInLobby => GameManager.Instance.CurrentRoom is { Type: RoomType.Lobby };
    static bool IsWakingUp => Lessons.IsCampWakeUpPendingOrRunning;

    public static bool Has(CampUnlock unlock) =>
        unlock switch
        {
            CampUnlock.Essentials => ShouldShowEssentials(),
            CampUnlock.WakeUp => ShouldShowWakeUpElements(),
            CampUnlock.FirstHero => ShouldShowLateCampElements(),
            CampUnlock.ThirdStage => ShouldShowStage3ContentUnlockElement(),
            CampUnlock.Stones => ShouldShowStoneCampButton(),
            CampUnlock.Astra => ShouldShowAstraCampButton(),
            CampUnlock.DailyGifts => ShouldShowDailyAttendanceButton(),
            CampUnlock.Gems => IAPManager.SellsStarGems,
            CampUnlock.Community => FixedCanvasManager.InstanceOrNone?.panels.battlePanelRoot
                is { CommunityPage: not null },
            _ => true,
        };

    /// <summary>The stage that opens the door, counted from 1; 0 for doors that open with a lesson.</summary>
    public static int StageFor(CampUnlock unlock) =>
        unlock switch
        {
            CampUnlock.ThirdStage => Stage3ContentUnlockStageIndex + 1,
            CampUnlock.Stones => Stage5StoneCampUnlockStageIndex + 1,
            _ => 0,
        };

    /// <summary>
    /// How many more runs it takes until a lesson opens this door, which the player doesn't have yet; 0 when that
    /// happens when he next comes home.
    /// </summary>
    public static int RunsUntil(CampUnlock unlock) =>
        TutorialManager.Instance.Homecomings.RunsUntil(
            unlock switch
            {
                CampUnlock.Astra => TutorialStepType.AstraContentUnlock,
                CampUnlock.FirstHero => TutorialStepType.HeroPickUp,
                _ => TutorialStepType.CampWakeUp,
            }
        );

    /// <summary>Nearly all doors wait for this.</summary>
    public static bool ShouldShowCampPanelElements() =>
        Save.IsDeathTutorialDone
        || Lessons.IsTutorialActive
        || Lessons.IsCampWakeUpRunning
        || IsInLobby && (Save.IsDeathTutorialStarted || IsWakingUp);

    /// <summary>For a player who has come into the camp before his first lesson there.</summary>
    public static bool ShouldShowInitialCampEssentialElements() =>
        !Save.IsDeathTutorialStarted
        && !Save.IsDeathTutorialDone
        && IsInLobby
        && !IsWakingUp
        && !Lessons.IsRunningSequence;

    public static bool ShouldShowEssentials() =>
        ShouldShowCampPanelElements() || ShouldShowInitialCampEssentialElements();

    /// <summary>For doors that open after the first hero was drawn.</summary>
    public static bool ShouldShowLateCampElements() => ShouldShowCampPanelElements() && Save.IsHeroPickUpTutorialDone;

    /// <summary>Shop, quests and equipment.</summary>
    public static bool ShouldShowWakeUpElements() =>
        ShouldShowCampPanelElements() && (Save.IsCampWakeUpTutorialDone || IsWakingUp);

    /// <summary>Memberships, passes, modes and rankings.</summary>
    public static bool ShouldShowStage3ContentUnlockElement() =>
        ShouldShowCampPanelElements() && HighestCleared >= Stage3ContentUnlockStageIndex;

    public static bool ShouldShowStoneCampButton() =>
        ShouldShowCampPanelElements() && HighestCleared >= Stage5StoneCampUnlockStageIndex;

    public static bool ShouldShowAstraCampButton() =>
        ShouldShowCampPanelElements() && Save.IsAstraContentUnlockTutorialDone;

    public static bool ShouldShowDailyAttendanceButton() => Save.IsDailyAttendanceCampIconUnlocked;

    /// <summary>Whether enough stages are cleared for Astra.</summary>
    public static bool IsAstraCampProgressUnlocked() => HighestCleared >= AstraContentUnlockStageIndex;
}
