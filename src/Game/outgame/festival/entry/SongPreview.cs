using Audio.BGM;
using Engine;

/// <summary>Lets the player hear a song before he chooses it. The game's own music waits meanwhile.</summary>
sealed class SongPreview
{
    const float FadeSeconds = 0.65f,
        LeastLeftSeconds = 0.1f;

    public void Play(MoonCollectSongCharts song, SoundClip clip)
    {
        SoundSource source = SoundManager.Instance.LocalPreviewBgmSourceA;
        Bgm.Hush(this);
        Game.Current.Tweens.Kill(this);
        source.Stop();
        source.Clip = clip;
        source.Loop = true;
        source.Volume = 0;
        source.Time = Math.Clamp(song.previewStartSeconds, 0, clip.Seconds - LeastLeftSeconds);
        source.Play();
        Game.Current.Tweens.ValueTo(this, () => source.Volume, volume => source.Volume = volume, 1, FadeSeconds)
            .InRealTime();
    }

    /// <param name="restoresMusic">False when another song begins next.</param>
    public void Stop(bool restoresMusic)
    {
        Game.Current.Tweens.Kill(this);
        // The sound may be gone already while the game closes.
        SoundManager.InstanceOrNone?.LocalPreviewBgmSourceA.Stop();
        if (restoresMusic)
            Bgm.EndHush(this);
    }
}
