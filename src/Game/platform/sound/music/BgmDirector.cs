using System.Collections;
using Engine;

namespace Audio.BGM;

/// <summary>
/// Chooses the music. Events of the game lead to a state such as camp, fight or boss, and each state has a track and a
/// preset of filters. Low health and a paused game keep the track and change only the preset, for example to a muffled
/// one. <see cref="BgmEventQueue"/> orders the events, <see cref="BgmTrackPlayer"/> fades from track to track.
/// </summary>
public class BgmDirector : Component
{
    const float StopSeconds = 0.4f,
        HushSeconds = 0.3f;

    readonly BgmEventQueue _events;

    /// <summary>Those who play music of their own at the moment.</summary>
    readonly HashSet<object> _hushing = new(ReferenceEqualityComparer.Instance);

    BgmTrackPlayer _track = null!; // Initialize sets these three, right after the director was made.
    BgmFxFilter _fx = null!;
    IBgmCatalog _catalog = null!;

    BgmContext _currentContext;

    /// <summary>The music returns to these when the hero is resurrected.</summary>
    BgmState _stateBeforeDeath;
    BgmContext _contextBeforeDeath;

    bool _lowHpOverlay,
        _isPaused;

    /// <summary>
    /// Set while a scene has faded the music out. The next state that doesn't start a track of its own brings the music
    /// back to this volume.
    /// </summary>
    float? _volumeBeforeFadeOut;

    /// <summary>The real time at which music that was faded out has its full volume again.</summary>
    double _risenAt;

    public BgmDirector() => _events = new(Process);

    /// <summary>Raised with every change of preset, so that the sound effects can follow.</summary>
    public event Action<BgmFxPreset>? FxPresetApplied;

    public bool IsInitialized { get; private set; }
    public BgmState CurrentState { get; private set; }

    /// <summary>Whether somebody else's music plays.</summary>
    public bool IsHushed => _hushing.Count > 0;

    /// <summary>For those who need to know more than the state.</summary>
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

    public void Raise(BgmEvent happened, BgmContext context)
    {
        if (IsInitialized)
            _events.Add(happened, context);
    }

    public void StopBgm(float fadeOut)
    {
        _events.Clear();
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
    /// Silences the game's music while the caller plays its own. The track runs on unheard until every caller has ended
    /// its hush.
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

    /// <summary>
    /// Waits for the first picture: unpacking the first track earlier would take memory and processor time from it.
    /// </summary>
    IEnumerator Co_Begin()
    {
        yield return Wait.Shown;
        _events.Open();
    }

    void Process(BgmEvent happened, BgmContext context)
    {
        if (StateAfter(happened, context) is { } state)
        {
            Apply(state, context);
            return;
        }
        switch (happened)
        {
            case BgmEvent.PlayerDied:
                // Remembered in any place, since a hero can also die and rise again outside a stage.
                if (CurrentState != BgmState.DeathReverb)
                {
                    _stateBeforeDeath = CurrentState;
                    _contextBeforeDeath = _currentContext;
                }
                Apply(BgmState.DeathReverb, context);
                break;
            case BgmEvent.Resurrected:
                if (CurrentState == BgmState.DeathReverb)
                    Apply(_stateBeforeDeath, _contextBeforeDeath);
                else
                    ReapplyOverlayFx();
                break;
            case BgmEvent.LowHp:
                _lowHpOverlay = true;
                if (CurrentState != BgmState.DeathReverb)
                    ApplyFx(BgmFxPresetId.LowHp);
                break;
            case BgmEvent.HpRecovered:
                _lowHpOverlay = false;
                if (CurrentState != BgmState.DeathReverb)
                    ApplyFx(BgmFxPresetId.Normal);
                break;
            case BgmEvent.Pause:
                _isPaused = true;
                ApplyFx(BgmFxPresetId.Pause);
                break;
            case BgmEvent.Resume:
                _isPaused = false;
                ReapplyOverlayFx();
                break;
            case BgmEvent.StopBgm:
                StopBgm(StopSeconds);
                break;
        }
    }

    /// <summary>
    /// The state to which an event simply leads. Null for events that only change the preset or do more than that.
    /// </summary>
    BgmState? StateAfter(BgmEvent happened, in BgmContext context) =>
        happened switch
        {
            BgmEvent.AppBoot when CurrentState == BgmState.None => BgmState.Title,
            BgmEvent.EnterTitle => BgmState.Title,
            BgmEvent.EnterCamp => BgmState.Camp,
            BgmEvent.EnterTutorial => BgmState.Tutorial,
            BgmEvent.EnterRoom => BgmStates.Of(context.RoomType),
            BgmEvent.StageCleared => BgmState.VictoryOutro,
            BgmEvent.PlayerDefeated => BgmState.GameOver,
            _ => null,
        };

    void Apply(BgmState state, in BgmContext context)
    {
        bool restarts =
            state != CurrentState || context.ForceRestart || BgmStates.HasMoved(state, _currentContext, context);
        (CurrentState, _currentContext) = (state, context);
        // The hero has risen, and the music was stopped before he died.
        if (state == BgmState.Stopped)
            _track.Stop(StopSeconds);
        else if (restarts && _catalog.GetEntry(state, context) is { IsValid: true } entry)
            Play(entry, context);
        ApplyFx(PresetOf(state), endsFadeOut: true);
    }

    void Play(in BgmEntry entry, in BgmContext context)
    {
        bool goesOn = _track.IsPlaying && _track.IsSameClip(entry.clip) && !context.ForceRestart;
        // ApplyFx, which comes next, lets music that was faded out rise again. Here it would jump to its volume.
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

    BgmFxPresetId PresetOf(BgmState state) =>
        state switch
        {
            BgmState.DeathReverb => BgmFxPresetId.DeathReverb,
            BgmState.GameOver or BgmState.VictoryOutro => BgmFxPresetId.VictoryOutro,
            _ when _isPaused => BgmFxPresetId.Pause,
            _ when _lowHpOverlay && BgmStates.IsOfStage(state) => BgmFxPresetId.LowHp,
            _ => BgmFxPresetId.Normal,
        };

    void ApplyFx(BgmFxPresetId id, bool endsFadeOut = false)
    {
        BgmFxPreset preset = _catalog.GetFxPreset(id);
        _fx.Apply(preset);
        if (endsFadeOut && _volumeBeforeFadeOut is { } volume)
        {
            _volumeBeforeFadeOut = null;
            float seconds = _catalog.DefaultFadeIn;
            _track.FadeVolumes(volume, preset.volumeMultiplier, seconds);
            _risenAt = Clock.RealTime + seconds;
        }
        // Music that is still rising goes on to its full volume. Fading the multiplier alone would stop it halfway.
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
