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
        // Switched off first: the goal is gone at once, and the next one comes softly.
        tutorialMilestoneUI.Object.IsOn = false;
        tutorialMilestoneUI.Hide();
    }
}
