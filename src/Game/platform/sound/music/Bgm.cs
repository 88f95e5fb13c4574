namespace Audio.BGM;

/// <summary>Tells the music what happens in the game. Which track follows is its own affair.</summary>
public static class Bgm
{
    public static BgmState CurrentState => Manager?.GetBgmState() ?? BgmState.None;

    /// <summary>None once the game closes, when others still say goodbye.</summary>
    static SoundManager? Manager => SoundManager.InstanceOrNone;

    public static void Raise(BgmEvent happened) => Raise(happened, default);

    public static void Raise(BgmEvent happened, BgmContext context) => Manager?.RaiseBgmEvent(happened, context);

    /// <summary>The track runs on unheard, until the next place in the game brings it back or has its own.</summary>
    public static void FadeOut(float duration) => FadeIn(0, duration);

    public static void FadeIn(float target, float duration) => Manager?.BgmDirector.FadeBaseVolume(target, duration);

    /// <summary>
    /// For whoever plays music of his own. Ended in the same name, it is heard again as it would be by then.
    /// </summary>
    public static void Hush(object owner) => Manager?.BgmDirector.Hush(owner);

    public static void EndHush(object owner) => Manager?.BgmDirector.EndHush(owner);

    public static void SetVolumeImmediate(float volume) => Manager?.BgmDirector.SetBaseVolumeImmediate(volume);

    public static void SeekTime(float seconds) => Manager?.BgmDirector.SeekTime(seconds);
}
