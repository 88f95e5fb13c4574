using Engine;

/// <summary>One picture that a lesson can show.</summary>
public sealed class GuideEntry : Component
{
    public TutorialBlockerUI.TutorialGuideType type;

    /// <summary>The player does it himself while he sees it.</summary>
    public bool letsThrough;
}
