using Engine;

/// <summary>Hides a part of the HUD as long as it would cover another one that matters more in a fight.</summary>
public sealed class GivesWay : Component
{
    public required Group group;
    public required Box to;

    protected override void LateUpdate() =>
        group.ShowAt(to.IsActive && Object.Need<Box>().AreaOnCanvas.Touches(to.AreaOnCanvas) ? 0 : 1);
}
