using Audio.BGM;
using Audio.SFX;
using Engine;

/// <summary>Public members that the game itself doesn't call. Tests do, and others may.</summary>
public partial class SoundManager
{
    /// <summary>How many effects sound at this moment.</summary>
    public int PlayingSfx => _emitters.Playing;

    /// <summary>The one that began last, while it sounds.</summary>
    public SoundClip? NewestSfx => _emitters.Newest;

    /// <summary>False when it was refused, also because the same clip has just begun.</summary>
    public bool PlaySFXDebounced(SoundClip? clip, float cooldownSeconds, float volumeScale = 1)
    {
        if (clip is null || !CanPlay(SfxChannel.SFX) || !TryStartCooldown(clip, cooldownSeconds))
            return false;
        _emitters.Start(clip, SfxChannel.SFX, null, 0, volumeScale);
        return true;
    }

    public void PlayUI(SoundClip? clip, float volumeScale = 1)
    {
        if (clip is not null && CanPlay(SfxChannel.UI))
            _emitters.Start(clip, SfxChannel.UI, null, 0, volumeScale);
    }

    /// <summary>The filter of all effects, which follows that of the music.</summary>
    public BgmFxFilter EffectFilter => _sfxBusFx;

    public bool GetMasterMute() => IsMuteStored(MasterVolumeMuteKey);

    public bool GetUIMute() => _uiMuteCached;

    public void SetMasterMute(bool isMute) => StoreMute(MasterVolumeMuteKey, MasterVolumeParam, isMute);
}
