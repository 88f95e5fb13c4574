using Engine;

/// <summary>A list whose tabs show what else may stand in its place.</summary>
public sealed class PlaygroundList : PopupUI
{
    public required Tabs tabs;
    public required Box rows;
    public required Faces faces;

    protected override void Created()
    {
        base.Created();
        tabs.Chosen += tab => Show((Face)tab);
        tabs.Choose(0);
    }

    void Show(Face face)
    {
        rows.Object.IsOn = face == Face.None;
        faces.Show(face);
    }
}
