using Engine;

/// <summary>The player's volumes and mutes, kept on this device.</summary>
public partial class SoundManager
{
    public const string MasterVolumeParam = "MasterVolume", BGMVolumeParam = "BGMVolume", SFXVolumeParam = "SFXVolume", UIVolumeParam = "UIVolume",
        MasterVolumeMuteKey = "MasterVolumeMute", BGMVolumeMuteKey = "BGMVolumeMute", SFXVolumeMuteKey = "SFXVolumeMute", UIVolumeMuteKey = "UIVolumeMute";

    bool _sfxMuteCached, _uiMuteCached, _bgmMuteCached;

    public float GetMasterVolume() => Stored(MasterVolumeParam);
    public float GetBGMVolume() => Stored(BGMVolumeParam);
    public float GetSFXVolume() => Stored(SFXVolumeParam);
    public float GetUIVolume() => Stored(UIVolumeParam);

    public bool GetMasterMute() => IsMuteStored(MasterVolumeMuteKey);
    public bool GetBGMMute() => _bgmMuteCached;
    public bool GetSFXMute() => _sfxMuteCached;
    public bool GetUIMute() => _uiMuteCached;

    // They don't look whether the player has muted that part: whoever moves a slider wants to hear it.
    public void SetMasterVolume(float setVolume) => Store(MasterVolumeParam, setVolume);
    public void SetBGMVolume(float setVolume) => Store(BGMVolumeParam, setVolume);
    public void SetSFXVolume(float setVolume) => Store(SFXVolumeParam, setVolume);
    public void SetUIVolume(float setVolume) => Store(UIVolumeParam, setVolume);

    public void SetMasterMute(bool isMute) => StoreMute(MasterVolumeMuteKey, MasterVolumeParam, isMute);
    public void SetBGMMute(bool isMute) => StoreMute(BGMVolumeMuteKey, BGMVolumeParam, _bgmMuteCached = isMute);
    public void SetSFXMute(bool isMute) => StoreMute(SFXVolumeMuteKey, SFXVolumeParam, _sfxMuteCached = isMute);
    public void SetUIMute(bool isMute) => StoreMute(UIVolumeMuteKey, UIVolumeParam, _uiMuteCached = isMute);

    void ReadMutes() => (_bgmMuteCached, _sfxMuteCached, _uiMuteCached) = (IsMuteStored(BGMVolumeMuteKey), IsMuteStored(SFXVolumeMuteKey), IsMuteStored(UIVolumeMuteKey));

    static float Stored(string key) => Game.Find<KeyValueStore>()?.GetFloat(key, 1) ?? 1;
    static bool IsMuteStored(string key) => Game.Find<KeyValueStore>()?.GetInt(key) == 1;

    void Store(string key, float volume)
    {
        volume = Math.Clamp(volume, 0, 1);
        SetMixer(key, volume);
        if (Game.Find<KeyValueStore>() is not { } store) return;
        store.SetFloat(key, volume);
        store.FlushSoon();
    }

    void StoreMute(string muteKey, string volumeKey, bool isMute)
    {
        SetMixer(volumeKey, isMute ? 0 : Stored(volumeKey));
        if (Game.Find<KeyValueStore>() is not { } store) return;
        store.SetInt(muteKey, isMute ? 1 : 0);
        store.FlushSoon();
    }

    void SetMixer(string key, float volume)
    {
        switch (key)
        {
            case MasterVolumeParam when _mixer is not null: _mixer.Volume = volume; break;
            case BGMVolumeParam: _mixer?.SetVolume(SoundGroup.Music, volume); break;
            case UIVolumeParam: _mixer?.SetVolume(SoundGroup.Interface, volume); break;
            case SFXVolumeParam:
                _mixer?.SetVolume(SoundGroup.Effects, volume);
                _mixer?.SetVolume(SoundGroup.UnfilteredEffects, volume);
                break;
        }
    }
}
