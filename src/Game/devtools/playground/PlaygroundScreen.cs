using Engine;

/// <summary>Leads from the playground to all kinds of popups, and explains what else can be tried.</summary>
public sealed class PlaygroundScreen : Component
{
    public required Button popups;

    protected override void Created() => popups.Clicked += () => Popups.Open<PlaygroundPopups>();
}
