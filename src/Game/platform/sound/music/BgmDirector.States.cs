using Engine;

namespace Audio.BGM;

/// <summary>What a state of the music plays and how it sounds.</summary>
public partial class BgmDirector
{
    const float StopSeconds = 0.4f,
        HushSeconds = 0.3f;

    readonly HashSet<object> _hushing = new(ReferenceEqualityComparer.Instance);

    BgmTrackPlayer _track = null!; // Initialize sets these three, right after the director was made.
    BgmFxFilter _fx = null!;
    IBgmCatalog _catalog = null!;
    BgmContext _currentContext;

    // Set while a scene has faded the music out: whoever comes next and starts no track of its own must bring it back.
    float? _volumeBeforeFadeOut;

    // In real time: when music that was faded out is back.
    double _risenAt;

    /// <summary>Told with every change of sound, so that the effects can follow.</summary>
    public event Action<BgmFxPreset>? FxPresetApplied;

    public BgmState CurrentState { get; private set; }

    /// <summary>Somebody else's music plays.</summary>
    public bool IsHushed => _hushing.Count > 0;

    /// <summary>What plays, for whoever must know more than the state.</summary>
    public BgmTrackPlayer Track => _track;
    public BgmFxFilter Fx => _fx;

    public void Initialize(SoundMixer mixer, IBgmCatalog catalog)
    {
        if (IsInitialized)
            return;
        IsInitialized = true;
        _fx = new BgmFxFilter(Clock);
        _track = new BgmTrackPlayer(mixer, _fx, Clock);
        _catalog = catalog;
        Run(Co_Begin());
    }

    public void StopBgm(float fadeOut)
    {
        _queue.Clear();
        _track.Stop(fadeOut);
        CurrentState = BgmState.Stopped;
    }

    public void SetBaseVolumeImmediate(float volume)
    {
        RememberFadeOut(volume);
        _track.SetBaseVolumeImmediate(volume);
    }

    public void FadeBaseVolume(float target, float duration)
    {
        RememberFadeOut(target);
        _track.FadeBaseVolume(target, duration);
    }

    /// <summary>For rooms in which the music of the room before goes on.</summary>
    public void EndFadeOut()
    {
        if (_volumeBeforeFadeOut is not null)
            ApplyFx(PresetOf(CurrentState), endsFadeOut: true);
    }

    /// <summary>
    /// Other music plays, in the name of the caller. That of the game runs on unheard until everybody has given it
    /// back.
    /// </summary>
    public void Hush(object owner)
    {
        _hushing.Add(owner);
        _track.Mute(isMuted: true, HushSeconds);
    }

    public void EndHush(object owner)
    {
        _hushing.Remove(owner);
        _track.Mute(IsHushed, HushSeconds);
    }

    public void SeekTime(float seconds) => _track.SeekTime(seconds);

    public void ReapplyOverlayFx() => ApplyFx(PresetOf(CurrentState));

    protected override void Update()
    {
        _fx.Step();
        _track.Step();
    }

    protected override void Destroyed() => _track.Stop(0);

    void Apply(BgmState state, in BgmContext context)
    {
        bool restarts = state != CurrentState || context.ForceRestart || HasMoved(state, _currentContext, context);
        (CurrentState, _currentContext) = (state, context);
        if (state == BgmState.Stopped)
            _track.Stop(StopSeconds);
        else if (restarts && _catalog.GetEntry(state, context) is { IsValid: true } entry)
            Play(entry, context);
        ApplyFx(PresetOf(state), endsFadeOut: true);
    }

    void Play(in BgmEntry entry, in BgmContext context)
    {
        bool goesOn = _track.IsPlaying && _track.IsSameClip(entry.clip) && !context.ForceRestart;
        // Music that was faded out rises again with the next change of sound, instead of jumping up here.
        if (goesOn && _volumeBeforeFadeOut is not null)
        {
            _volumeBeforeFadeOut = entry.volume;
            return;
        }
        _volumeBeforeFadeOut = null;
        float fadeIn = entry.fadeIn > 0 ? entry.fadeIn : _catalog.DefaultFadeIn,
            fadeOut = entry.fadeOut > 0 ? entry.fadeOut : _catalog.DefaultFadeOut;
        _track.PlayCrossfade(
            entry,
            context.FadeOverride ?? fadeOut,
            context.FadeOverride ?? fadeIn,
            context.ForceRestart
        );
    }

    /// <summary>Whether the same state in another place wants to be asked for its track again.</summary>
    static bool HasMoved(BgmState state, in BgmContext from, in BgmContext to)
    {
        bool hasOtherRoom = from.RoomType != to.RoomType;
        return state switch
        {
            // One track for all stages.
            BgmState.StageShop or BgmState.StageBlessing or BgmState.StagePot or BgmState.HazelRoom => hasOtherRoom,
            BgmState.StageTreasureBox or BgmState.StageBlessRearrange => false,
            _ => IsStageState(state) && (hasOtherRoom || from.StageType != to.StageType),
        };
    }

    BgmFxPresetId PresetOf(BgmState state) =>
        state switch
        {
            BgmState.DeathReverb => BgmFxPresetId.DeathReverb,
            BgmState.GameOver or BgmState.VictoryOutro => BgmFxPresetId.VictoryOutro,
            _ when _isPaused => BgmFxPresetId.Pause,
            _ when _lowHpOverlay && IsStageState(state) => BgmFxPresetId.LowHp,
            _ => BgmFxPresetId.Normal,
        };

    static bool IsStageState(BgmState state) =>
        state
            is >= BgmState.StageCombat
                and <= BgmState.StageOther
                or BgmState.StageWave
                or BgmState.StageIcePuzzle
                or BgmState.StageSokoban;

    void ApplyFx(BgmFxPresetId id, bool endsFadeOut = false)
    {
        BgmFxPreset preset = _catalog.GetFxPreset(id);
        _fx.Apply(preset);
        if (endsFadeOut && _volumeBeforeFadeOut is { } volume)
        {
            _volumeBeforeFadeOut = null;
            float seconds = Math.Max(preset.defaultFadeDuration, _catalog.DefaultFadeIn);
            _track.FadeVolumes(volume, preset.volumeMultiplier, seconds);
            _risenAt = Clock.RealTime + seconds;
        }
        // A second event must not stop the music where it is on its way up.
        else if (!Clock.IsRealOver(_risenAt) && _track.BaseVolumeGoal > 0)
            _track.FadeVolumes(_track.BaseVolumeGoal, preset.volumeMultiplier, (float)(_risenAt - Clock.RealTime));
        else
            _track.FadeVolumeMultiplier(preset.volumeMultiplier, preset.defaultFadeDuration);
        FxPresetApplied?.Invoke(preset);
    }

    void RememberFadeOut(float target)
    {
        if (target > 0)
            _volumeBeforeFadeOut = null;
        else
            _volumeBeforeFadeOut ??= _track.BaseVolumeGoal;
    }
}
