/// <summary>Why a guide began, or didn't.</summary>
public enum StageGuideStartResult
{
    Started = 0,

    /// <summary>The guide has no name or says nothing.</summary>
    NotConfigured = 1,
    AlreadyRunning = 2,
    TutorialBusy = 3,

    /// <summary>A popup is open, time stands still or another room is on its way.</summary>
    NotReady = 4,
    StageNotAllowed = 5,
    SaveNotReady = 6,
    AlreadySeen = 7,
    UiUnavailable = 8,
    StageNumberMismatch = 9,
    PlayerNotReady = 10,
    RunNotReady = 11,
}
