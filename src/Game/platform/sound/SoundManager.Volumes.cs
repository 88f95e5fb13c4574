/*
 * Keeps the player's volumes and mutes in the KeyValueStore and passes them on to the mixer. A
 * volume's name is both its key in the store and the case that SetMixer picks, while a mute has a
 * key of its own, so muting leaves the stored volume as it was. The setters write to mixer and
 * store together; TakeStoredVolumes only reads the store.
 */
using Engine;

/// <summary>The player's volumes and mutes, kept on this device.</summary>
public partial class SoundManager
{
    public const string MasterVolumeParam = "MasterVolume",
        BGMVolumeParam = "BGMVolume",
        SFXVolumeParam = "SFXVolume",
        UIVolumeParam = "UIVolume",
        MasterVolumeMuteKey = "MasterVolumeMute",
        BGMVolumeMuteKey = "BGMVolumeMute",
        SFXVolumeMuteKey = "SFXVolumeMute",
        UIVolumeMuteKey = "UIVolumeMute";

    const float MusicFadeSeconds = 2;

    /// <summary>
    /// Copies of the stored mutes, which CanPlay asks before an effect starts. A setter must change
    /// its copy along with the store, or muted effects would still take up sources.
    /// </summary>
    bool _sfxMuteCached,
        _uiMuteCached,
        _bgmMuteCached;
    Tween? _musicFade;

    public float GetMasterVolume() => Stored(MasterVolumeParam);

    public float GetBGMVolume() => Stored(BGMVolumeParam);

    public float GetSFXVolume() => Stored(SFXVolumeParam);

    public float GetUIVolume() => Stored(UIVolumeParam);

    public bool GetBGMMute() => _bgmMuteCached;

    public bool GetSFXMute() => _sfxMuteCached;

    // These also change the volume of a muted part. The settings therefore set its mute again after each change.
    public void SetMasterVolume(float setVolume) => Store(MasterVolumeParam, setVolume);

    public void SetBGMVolume(float setVolume) => Store(BGMVolumeParam, setVolume);

    public void SetSFXVolume(float setVolume) => Store(SFXVolumeParam, setVolume);

    public void SetUIVolume(float setVolume) => Store(UIVolumeParam, setVolume);

    public void SetBGMMute(bool isMute)
    {
        _bgmMuteCached = isMute;
        StoreMute(BGMVolumeMuteKey, BGMVolumeParam, isMute);
    }

    public void SetSFXMute(bool isMute)
    {
        _sfxMuteCached = isMute;
        StoreMute(SFXVolumeMuteKey, SFXVolumeParam, isMute);
    }

    public void SetUIMute(bool isMute)
    {
        _uiMuteCached = isMute;
        StoreMute(UIVolumeMuteKey, UIVolumeParam, isMute);
    }

    /// <summary>Sets the volumes that this device remembers, since the title sounds before there is a save.</summary>
    void TakeStoredVolumes()
    {
        _bgmMuteCached = IsMuteStored(BGMVolumeMuteKey);
        _sfxMuteCached = IsMuteStored(SFXVolumeMuteKey);
        _uiMuteCached = IsMuteStored(UIVolumeMuteKey);
        SetMixer(BGMVolumeParam, _bgmMuteCached ? 0 : GetBGMVolume());
        SetMixer(SFXVolumeParam, _sfxMuteCached ? 0 : GetSFXVolume());
        SetMixer(UIVolumeParam, _uiMuteCached ? 0 : GetUIVolume());
    }

    void FadeMusicIn(float from)
    {
        // The target is read from the mixer, so volume and mute must be set before this. Muted
        // music has the target 0 and therefore doesn't rise. From 0.3 to 0.8, the mixer goes back
        // to 0.3 and reaches 0.55 after one second.
        float to = _mixer.GetVolume(SoundGroup.Music);
        if (to <= from)
            return;
        _mixer.SetVolume(SoundGroup.Music, from);
        // Writes to the mixer directly, since SetMixer would end this very fade.
        _musicFade = Game
            .Tweens.Run(this, MusicFadeSeconds, part => _mixer.SetVolume(SoundGroup.Music, float.Lerp(from, to, part)))
            .With(Ease.Linear)
            .InRealTime();
    }

    /// <summary>
    /// With nothing stored, the volume is full.
    /// </summary>
    static float Stored(string key) => Game.Of<KeyValueStore>().GetFloat(key, 1);

    static bool IsMuteStored(string key) => Game.Of<KeyValueStore>().GetInt(key) == 1;

    void Store(string key, float volume)
    {
        volume = Math.Clamp(volume, 0, 1);
        SetMixer(key, volume);
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetFloat(key, volume);
        store.FlushSoon();
    }

    void StoreMute(string muteKey, string volumeKey, bool isMute)
    {
        // Muting 0.4 gives the mixer 0; unmuting reads 0.4 from the store again.
        SetMixer(volumeKey, isMute ? 0 : Stored(volumeKey));
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt(muteKey, isMute ? 1 : 0);
        store.FlushSoon();
    }

    void SetMixer(string key, float volume)
    {
        switch (key)
        {
            case MasterVolumeParam:
                _mixer.Volume = volume;
                break;
            case BGMVolumeParam:
                // A running fade would overwrite the new volume at its next step, even that of a
                // mute.
                _musicFade?.Kill();
                _mixer.SetVolume(SoundGroup.Music, volume);
                break;
            case UIVolumeParam:
                _mixer.SetVolume(SoundGroup.Interface, volume);
                break;
            case SFXVolumeParam:
                _mixer.SetVolume(SoundGroup.Effects, volume);
                // Without this, effects on SFX_NoBgmFxMirror would ignore the player's volume and
                // mute.
                _mixer.SetVolume(SoundGroup.UnfilteredEffects, volume);
                break;
        }
    }
}
