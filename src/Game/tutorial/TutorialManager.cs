/// <summary>Leads new players through their first steps.</summary>
public partial class TutorialManager : Singleton<TutorialManager>
{
    public bool IsTutorialActive { get; set; }

    /// <summary>Charging is taught late.</summary>
    public bool IsHoldInputAllowedInTutorial => !IsTutorialActive;

    protected override void SceneLeft() => IsTutorialActive = false;
}
