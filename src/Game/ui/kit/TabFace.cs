using Engine;

/// <summary>Writes the name of the page that is seen in a colour of its own.</summary>
public sealed class TabFace : Component
{
    public required Text label;
    public Color chosen = Color.Parse("#ffc63d");

    Toggle? _toggle;

    protected override void Enabled()
    {
        _toggle = Object.Get<Toggle>();
        if (_toggle is null)
            return;
        _toggle.Changed += Show;
        Show(_toggle.isSet);
    }

    protected override void Disabled()
    {
        if (_toggle is not null)
            _toggle.Changed -= Show;
    }

    void Show(bool isChosen) => label.color = isChosen ? chosen : null;
}
