using Engine;

/// <summary>One picture that a lesson can show.</summary>
public sealed class GuideEntry : Component
{
    public TutorialBlockerUI.TutorialGuideType type;
}
