using Engine;

/// <summary>Shows the player something in front of a cover, which isn't forgotten as long as this is on.</summary>
public sealed class KeepsCover : Component
{
    /// <summary>For the reports.</summary>
    public required string why;

    CoverWatch Watch => field ??= TransitionCanvasManager.Instance.Watch;

    protected override void Enabled() => Watch.Keep(this, why);

    protected override void Disabled() => Watch.Release(this);
}
