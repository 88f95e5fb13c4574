using Engine;

namespace Audio.SFX;

/// <summary>Lets the button on the same object sound by itself.</summary>
public sealed class TapSound : Component
{
    public SfxId sound = SfxId.UI_Click;

    Button? _button;

    protected override void Enabled()
    {
        _button = Object.Get<Button>();
        if (_button is not null) _button.Authored += Play;
    }

    protected override void Disabled()
    {
        if (_button is not null) _button.Authored -= Play;
    }

    void Play() => Sfx.PlayUI(sound);
}
