using Engine;

/// <summary>One picture that a lesson can show.</summary>
public sealed class GuideEntry : Component
{
    public TutorialBlockerUI.TutorialGuideType type;

    /// <summary>Whether taps reach the game, so that the player does what the picture shows.</summary>
    public bool letsThrough;
}
