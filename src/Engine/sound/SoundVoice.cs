using System.Numerics;

namespace Engine;

/// <summary>One clip being played. Lives on the sound thread alone and is used again and again.</summary>
sealed class SoundVoice
{
    // Every start, stop and cut takes 2.5 ms, or it would crack. Other changes of volume come about once a picture and
    // are drawn out until the next one, or a fade would buzz.
    const int CutFrames = 120,
        GlideFrames = 720;

    // How far from the ear a sound has half its power.
    const float NearCells = 8;

    // A sound far to one side is still heard a little on the other.
    const float WidestPan = 0.8f;

    // The volume of a sound that begins together with another one like it.
    const float CopyVolume = 0.3f;
    const long One = 1L << 32;

    SoundSource? _source;
    SoundData? _data;
    int _play,
        _rate,
        _frames;
    float _volume,
        _loudness;

    // The order grows with each start, to tell the older of two equals.
    long _start,
        _order;

    // Place in the clip and way to the next frame, with 32 bits behind the point: no rounding ever shifts a loop.
    long _position,
        _step;
    SoundLevel _level;

    // How loud its source wants it on each side.
    float _leftWish,
        _rightWish;
    bool _isLoop,
        _isHeld;

    // It fades out for good, whatever its source wants.
    bool _isEnding;

    public SoundFilter? Filter { get; private set; }
    public bool IsHeard { get; set; }

    public void Start(in SoundCommand command, long now, long order, ReadOnlySpan<SoundVoice> others)
    {
        SoundClip clip = command.Clip!; // A start always has its clip.
        _source = command.Source;
        _data = command.Data;
        _play = command.Play;
        _rate = clip.Rate;
        _frames = clip.Frames;
        _volume = command.Volume;
        Filter = command.Settings.Filter;
        _order = order;
        _start = Math.Max(now, (long)Math.Round(command.AudioTime * SoundMixer.Rate));
        _position = (long)Math.Round(command.Seconds * _rate) * One;
        _level = default;
        _isEnding = _isHeld = false;
        // A blow that strikes six enemies plays its sound six times at once, and equal waves add up to a bang. Loops
        // keep their volume, or they would stay soft for ever.
        if (!command.Settings.Loop && IsAmong(others))
            _volume *= CopyVolume;
    }

    public bool Belongs(SoundSource source) => _source == source;

    public bool IsFollowed => _play != 0;

    public bool IsLessThan(SoundVoice other) =>
        _loudness == other._loudness ? _order < other._order : _loudness < other._loudness;

    /// <summary>Nothing of it can be heard, and it isn't getting louder either.</summary>
    public bool IsStill => _level.IsSilent;

    /// <summary>Fades out quickly, and no longer listens to its source.</summary>
    public void Cut()
    {
        _source = null;
        _isEnding = true;
        Aim(0, 0);
    }

    /// <summary>Takes over the settings of its source, and works out how loud it is at the ear.</summary>
    public void Listen(in SoundMix mix, long now)
    {
        IsHeard = false;
        if (_source is null || _isEnding)
            return;
        ref SoundSettings settings = ref _source.Heard;
        _isLoop = settings.Loop;
        _step = (long)(settings.Pitch * (double)_rate / SoundMixer.Rate * One);
        _isHeld = settings.IsPaused || mix.IsPaused || _data?.CanPlayAt(_position >> 32) == false;

        Vector2 way = (settings.Place - mix.Ear) / NearCells * settings.PlaceShare;
        float pan = Math.Clamp(way.X, -1, 1) * WidestPan;
        _loudness = _volume * settings.Volume * mix.VolumeOf(settings.Group) / MathF.Sqrt(1 + way.LengthSquared());
        _leftWish = _loudness * Math.Min(1, 1 - pan);
        _rightWish = _loudness * Math.Min(1, 1 + pan);
        IsHeard = _loudness > 0 && !_isHeld && _start < now + SoundMixer.BlockFrames;
    }

    /// <summary>
    /// Adds its sound to the block, or only moves on when there is nothing to hear. False once it is over.
    /// </summary>
    public bool Play(Span<float> output, int frames, long now)
    {
        if (!_isEnding)
            Aim(IsHeard ? _leftWish : 0, IsHeard ? _rightWish : 0);
        long end = _frames * One;
        int at = (int)Math.Clamp(_start - now, 0, frames);
        while (at < frames)
        {
            if (_position >= end)
            {
                if (!_isLoop)
                    return false;
                _position %= end;
            }
            bool isStill = IsStill;
            if (isStill && _isEnding)
                return false;
            if (isStill && _isHeld)
                break;

            long untilEnd = (end - _position + _step - 1) / _step;
            // A clip that doesn't end in silence would crack, so its last frames fade out.
            if (!_isLoop && !_isEnding && untilEnd <= CutFrames)
            {
                _isEnding = true;
                _level.GlideTo(0, 0, (int)untilEnd);
            }
            int run = NextRun(frames - at, untilEnd);
            if (!isStill && _data is not null)
            {
                Span<float> part = output.Slice(at * 2, run * 2);
                if (_data.Channels == 1)
                    SampleCurve.AddMono(_data.Samples, _position, _step, _level, part);
                else
                    SampleCurve.AddStereo(_data.Samples, _position, _step, _level, part);
            }
            _position += run * _step;
            _level.Advance(run);
            at += run;
        }
        if (_position >= end && !_isLoop)
            return false;
        if (_play != 0)
            _source?.TellPosition(_play, _position >> 32);
        return true;
    }

    /// <summary>Lets go of everything, so that a long clip can be forgotten.</summary>
    public void End()
    {
        if (_play != 0)
            _source?.TellEnd(_play);
        _source = null;
        _data = null;
        Filter = null;
    }

    /// <summary>How many frames can be mixed in one go, up to the next change of its volume.</summary>
    int NextRun(int most, long untilEnd)
    {
        long untilChange = _isLoop || _isEnding ? untilEnd : untilEnd - CutFrames;
        int run = (int)Math.Min(most, untilChange);
        return _level.FramesLeft > 0 ? Math.Min(run, _level.FramesLeft) : run;
    }

    bool IsAmong(ReadOnlySpan<SoundVoice> others)
    {
        if (_data is null)
            return false;
        foreach (SoundVoice other in others)
            if (other._data == _data && other._start == _start)
                return true;
        return false;
    }

    void Aim(float left, float right)
    {
        if (!_level.IsGoal(left, right))
            _level.GlideTo(left, right, _level.IsCut(left, right) ? CutFrames : GlideFrames);
    }
}
