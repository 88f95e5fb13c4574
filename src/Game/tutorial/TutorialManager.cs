/// <summary>Leads new players through their first steps.</summary>
public partial class TutorialManager : Singleton<TutorialManager>
{
    public bool IsTutorialActive { get; set; }

    /// <summary>Whatever else would open waits for its end.</summary>
    public bool IsRunningSequence => IsTutorialActive;

    /// <summary>The first awakening at the fire is told next, or right now.</summary>
    public bool PendingCampWakeUp { get; set; }
    public bool IsCampWakeUpRunning { get; set; }

    /// <summary>Something that a lesson waits for has happened.</summary>
    public event Action<string>? Signalled;

    public void NotifyTutorialSignal(string signal) => Signalled?.Invoke(signal);

    /// <summary>Charging is taught late.</summary>
    public bool IsHoldInputAllowedInTutorial => !IsTutorialActive;

    /// <summary>The only slot on which a new blessing may be laid while that is taught; -1 for any.</summary>
    public int TutorialBlessBingoMandatorySlotIndex { get; set; } = -1;

    /// <summary>As long as there are no lessons, nobody waits for one. The save says only what was really taught.</summary>
    public static bool IsTaught(bool wasTaught) => true;

    public void ClearTutorialBlessBingoMandatorySlot() => TutorialBlessBingoMandatorySlotIndex = -1;

    protected override void SceneLeft() => IsTutorialActive = IsCampWakeUpRunning = false;
}
