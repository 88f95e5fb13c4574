/// <summary>What lessons show in front of the game.</summary>
public partial class PopupCanvasManager
{
    public required TutorialBlockerUI tutorialBlocker;
    public required TutorialMilestoneUI tutorialMilestoneUI;

    public void ShowTutorialMilestone(TutorialMilestoneType type)
    {
        tutorialMilestoneUI.Object.IsOn = true;
        tutorialMilestoneUI.Show(type);
    }

    public void ShowTutorialMilestone(string key)
    {
        tutorialMilestoneUI.Object.IsOn = true;
        tutorialMilestoneUI.Show(key);
    }

    public void HideTutorialMilestone()
    {
        // Switched off first, so that the goal disappears at once instead of fading.
        tutorialMilestoneUI.Object.IsOn = false;
        tutorialMilestoneUI.Hide();
    }
}
