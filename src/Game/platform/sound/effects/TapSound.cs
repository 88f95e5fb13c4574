using Engine;

namespace Audio.SFX;

/// <summary>Plays a sound when the button or the toggle on the same object is pressed.</summary>
public sealed class TapSound : Component
{
    public SfxId sound = SfxId.UI_Click;

    Button? _button;
    Toggle? _toggle;

    protected override void Enabled()
    {
        _button = Object.Get<Button>();
        _toggle = Object.Get<Toggle>();
        if (_button is not null)
            _button.Authored += Play;
        if (_toggle is not null)
            _toggle.Tapped += Play;
    }

    protected override void Disabled()
    {
        if (_button is not null)
            _button.Authored -= Play;
        if (_toggle is not null)
            _toggle.Tapped -= Play;
    }

    void Play() => Sfx.PlayUI(sound);
}
