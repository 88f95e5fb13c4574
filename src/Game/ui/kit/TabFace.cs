using Engine;

/// <summary>Writes the name of the open page in another colour on its tab.</summary>
public sealed class TabFace : Component
{
    public required Text label;
    public Color chosen = Color.Parse("#ffc63d");

    Toggle Toggle => field ??= Object.Need<Toggle>();

    protected override void Enabled()
    {
        Toggle.Changed += Show;
        Show(Toggle.isSet);
    }

    protected override void Disabled() => Toggle.Changed -= Show;

    void Show(bool isChosen) => label.color = isChosen ? chosen : null;
}
