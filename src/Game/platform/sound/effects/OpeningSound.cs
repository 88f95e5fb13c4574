using Engine;

namespace Audio.SFX;

/// <summary>Plays a sound whenever its screen opens.</summary>
public sealed class OpeningSound : Component
{
    public SfxId sound = SfxId.UI_PopupSmallOpen;

    protected override void Enabled() => Sfx.Play(sound);
}
