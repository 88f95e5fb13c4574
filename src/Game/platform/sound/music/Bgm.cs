namespace Audio.BGM;

/// <summary>Tells the music what happens in the game. <see cref="BgmDirector"/> decides what is played then.</summary>
public static class Bgm
{
    public static BgmState CurrentState => Manager?.GetBgmState() ?? BgmState.None;

    /// <summary>Null while the game closes, when other objects may still call this class.</summary>
    static SoundManager? Manager => SoundManager.InstanceOrNone;

    public static void Raise(BgmEvent happened) => Raise(happened, default);

    public static void Raise(BgmEvent happened, BgmContext context) => Manager?.RaiseBgmEvent(happened, context);

    /// <summary>
    /// The track runs on unheard. The next place in the game brings it back, or has a track of its own.
    /// </summary>
    public static void FadeOut(float duration) => FadeIn(0, duration);

    public static void FadeIn(float target, float duration) => Manager?.BgmDirector.FadeBaseVolume(target, duration);

    /// <summary>
    /// Silences the music of the game while the caller plays his own. It runs on unheard until <see cref="EndHush"/> is
    /// called with the same owner.
    /// </summary>
    public static void Hush(object owner) => Manager?.BgmDirector.Hush(owner);

    public static void EndHush(object owner) => Manager?.BgmDirector.EndHush(owner);

    public static void SetVolumeImmediate(float volume) => Manager?.BgmDirector.SetBaseVolumeImmediate(volume);

    public static void SeekTime(float seconds) => Manager?.BgmDirector.SeekTime(seconds);
}
