using Engine;

namespace Audio.BGM;

/// <summary>Turns what happens into a state of the music, and the state into a track.</summary>
public partial class BgmDirector : Component
{
    public BgmState CurrentState => BgmState.None;

    public void Raise(BgmEvent happened, BgmContext context) { }
    public void SetBaseVolumeImmediate(float volume) { }
    public void FadeBaseVolume(float target, float duration) { }
    public void SeekTime(float seconds) { }
}
