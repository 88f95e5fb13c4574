using System.Numerics;

namespace Engine;

/// <summary>
/// Plays one clip at a time, and any number of short ones beside it. Belongs to the game's thread. Every change is
/// heard with the next buffer, smoothly. Whoever owns a source stops it at the end; there is nothing else to give back.
/// </summary>
public sealed class SoundSource(SoundMixer mixer, SoundGroup group)
{
    // A report is one number: the place in the clip takes these bits, and the play those above them.
    const int PositionBits = 40,
        MostPlays = (1 << (63 - PositionBits)) - 1;

    SoundSettings _settings = new()
    {
        Volume = 1,
        Pitch = 1,
        Group = group,
    };
    double _startSeconds,
        _audioTime;
    bool _isStarted;

    // The number of the newest play. What the sound thread still reports of an earlier one is no longer believed.
    int _play;
    long _report;

    public SoundClip? Clip { get; set; }

    /// <summary>0 is silent, 1 as recorded, up to 2.</summary>
    public float Volume
    {
        get => _settings.Volume;
        set => Set(ref _settings.Volume, Math.Clamp(value, 0, 2));
    }

    /// <summary>Speed and height of the sound, from 0.05 to 3.</summary>
    public float Pitch
    {
        get => _settings.Pitch;
        set => Set(ref _settings.Pitch, Math.Clamp(value, 0.05f, 3));
    }

    /// <summary>Where it sounds in the world, in cells. Counts as much as <see cref="PlaceShare"/> says.</summary>
    public Vector2 Place
    {
        get => _settings.Place;
        set => Set(ref _settings.Place, value);
    }

    /// <summary>0 is heard everywhere alike, 1 comes wholly from its place.</summary>
    public float PlaceShare
    {
        get => _settings.PlaceShare;
        set => Set(ref _settings.PlaceShare, Math.Clamp(value, 0, 1));
    }
    public bool Loop
    {
        get => _settings.Loop;
        set => Set(ref _settings.Loop, value);
    }
    public SoundGroup Group
    {
        get => _settings.Group;
        set => Set(ref _settings.Group, value);
    }

    /// <summary>
    /// Low-pass and hall, shared with all sources that have the same filter. A new one counts from the next play.
    /// </summary>
    public SoundFilter? Filter
    {
        get => _settings.Filter;
        set => Set(ref _settings.Filter, value);
    }

    public bool IsPaused => _settings.IsPaused;

    /// <summary>
    /// From the call of <see cref="Play"/> to the end of the clip, also while all sound is paused or the start is still
    /// to come.
    /// </summary>
    public bool IsPlaying => IsUnderWay && !IsPaused;

    /// <summary>
    /// Seconds into the clip. Setting it moves a playing source there; one that stands will start there.
    /// </summary>
    public double Time
    {
        get
        {
            long report = Volatile.Read(ref _report);
            if (!_isStarted || Clip is null || report >> PositionBits != _play)
                return _startSeconds;
            return Math.Max(0, (report & ((1L << PositionBits) - 1)) - 1) / (double)Clip.Rate;
        }
        set
        {
            bool wasUnderWay = IsUnderWay;
            _isStarted = false;
            _startSeconds = Math.Clamp(value, 0, Clip?.Seconds ?? 0);
            if (wasUnderWay)
                Start(_audioTime);
        }
    }

    /// <summary>What the sound thread goes by. Only that thread touches it.</summary>
    internal SoundSettings Heard;

    /// <summary>Where this source's last change waits to be taken over. Only for the mixer, inside its lock.</summary>
    internal (int Batch, int Index) Waiting;

    bool IsUnderWay => _isStarted && Volatile.Read(ref _report) != Report(_play, -1);

    public void Play() => PlayAt(0);

    /// <summary>Starts at an exact moment of <see cref="SoundMixer.Time"/>, or at once when that has passed.</summary>
    public void PlayAt(double audioTime)
    {
        if (_isStarted)
            _startSeconds = 0;
        _settings.IsPaused = false;
        Start(audioTime);
    }

    /// <summary>
    /// Plays a clip beside the others, with this source's settings. It can't be followed, only stopped with the source.
    /// </summary>
    public void PlayOnce(SoundClip clip, float volume = 1) =>
        mixer.Send(
            new SoundCommand(SoundCommandKind.Play, this, _settings)
            {
                Clip = clip,
                Data = mixer.Open(clip),
                Volume = volume,
            }
        );

    /// <summary>Silences all that this source plays.</summary>
    public void Stop()
    {
        _isStarted = false;
        _startSeconds = 0;
        _settings.IsPaused = false;
        mixer.Send(new SoundCommand(SoundCommandKind.Stop, this, _settings));
    }

    public void Pause() => Set(ref _settings.IsPaused, true);

    public void Resume() => Set(ref _settings.IsPaused, false);

    internal void TellPosition(int play, long frame) => Volatile.Write(ref _report, Report(play, frame));

    internal void TellEnd(int play) => Volatile.Write(ref _report, Report(play, -1));

    // One number for both, so that the game never reads the place of one play with the name of another.
    static long Report(int play, long frame) => ((long)play << PositionBits) + frame + 1;

    void Start(double audioTime)
    {
        if (Clip is null)
            throw new InvalidOperationException("A sound source without a clip can't play.");
        // 0 stands for clips that nobody follows.
        _play = _play % MostPlays + 1;
        _isStarted = true;
        _audioTime = audioTime;
        mixer.Send(
            new SoundCommand(SoundCommandKind.Play, this, _settings)
            {
                Clip = Clip,
                Data = mixer.Open(Clip),
                Volume = 1,
                Play = _play,
                AudioTime = audioTime,
                Seconds = _startSeconds,
            }
        );
    }

    void Set<T>(ref T setting, T value)
    {
        if (EqualityComparer<T>.Default.Equals(setting, value))
            return;
        setting = value;
        mixer.Send(new SoundCommand(SoundCommandKind.Change, this, _settings));
    }
}
