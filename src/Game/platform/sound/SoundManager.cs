using System.Numerics;
using Audio.BGM;
using Audio.SFX;
using Engine;

/// <summary>Everything that sounds goes through here. Silent so far: the calls are there, the players behind them aren't.</summary>
public partial class SoundManager : Singleton<SoundManager>
{
    public BgmDirector? BgmDirector => null;
    public BgmState GetBgmState() => BgmDirector?.CurrentState ?? BgmState.None;

    public void PlaySfx(SfxId id, float volumeScale = 1) { }
    public void PlaySfx(SfxId id, Vector2 worldPosition) { }
    public void PlaySfxOnChannel(SfxId id, SfxChannel channel) { }
    public void PlayRawClipAt(SoundClip clip, Vector2 worldPosition, float volume, float spatialBlend, float pitch, float delay) { }
    public void RaiseBgmEvent(BgmEvent happened, BgmContext context) => BgmDirector?.Raise(happened, context);

    /// <summary>Refuses all sound effects and stops those that play. Music goes on.</summary>
    public void SetSfxSuppressed(bool suppressed) { }

    /// <summary>False when the sound has no length yet.</summary>
    public bool TryGetSfxClipLength(SfxId id, out float length)
    {
        length = 0;
        return false;
    }

    // All sound waits while an advertisement fills the screen; they can overlap.
    public void NotifyFullscreenAdPresented() { }
    public void NotifyFullscreenAdEnded() { }
}
