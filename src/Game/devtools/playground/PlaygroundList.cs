using Engine;

/// <summary>A list whose tabs show what else may stand in its place.</summary>
public sealed class PlaygroundList : PopupUI
{
    public required Toggle[] tabs;
    public required Box rows;
    public required Faces faces;

    protected override void Created()
    {
        base.Created();
        for (int i = 0; i < tabs.Length; i++)
        {
            Face face = (Face)i;
            tabs[i].Changed += isSet => { if (isSet) Show(face); };
        }
        tabs[0].Set(true);
    }

    void Show(Face face)
    {
        rows.Object.IsOn = face == Face.None;
        faces.Show(face);
    }
}
