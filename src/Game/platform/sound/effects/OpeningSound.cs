using Engine;

namespace Audio.SFX;

/// <summary>Lets a screen sound whenever it opens.</summary>
public sealed class OpeningSound : Component
{
    public SfxId sound = SfxId.UI_PopupSmallOpen;

    protected override void Enabled() => Sfx.Play(sound);
}
