using Engine;

namespace Audio.BGM;

/// <summary>
/// A low-pass filter and a reverb that any number of sound sources share. Both fade from preset to preset. A new source
/// therefore sounds like the others at once, and one that ends leaves nothing behind.
/// </summary>
public sealed class BgmFxFilter(Clock clock)
{
    const float LeastCutoff = 200,
        HangarHall = 0.5f,
        HangarSeconds = 5,
        OwnSeconds = 2;

    readonly SoundFilter _filter = new();
    Fade _cutoff = Fade.Still(SoundFilter.OpenHz),
        _hall = Fade.Still(0),
        _dry = Fade.Still(1);

    public BgmFxPreset CurrentPreset { get; private set; } = BgmFxPreset.Normal;

    /// <summary>The frequency of the low-pass filter at this moment, also during a fade.</summary>
    public float LowPassHz => _filter.LowPassHz;
    public float Hall => _filter.Hall;

    /// <summary>Takes effect with the next sound that the source plays.</summary>
    public void RegisterSource(SoundSource source) => source.Filter = _filter;

    /// <param name="duration">In seconds; below 0 for the duration of the preset.</param>
    public void Apply(in BgmFxPreset preset, float duration = -1)
    {
        CurrentPreset = preset;
        if (duration < 0)
            duration = preset.defaultFadeDuration;
        double now = clock.RealTime;
        (float hall, float dry) = preset.reverbPreset switch
        {
            BgmFxPreset.NoHall => (0, 1),
            BgmFxPreset.OwnLevels => (Strength(preset.reverbLevelMb), Strength(preset.dryLevelMb)),
            _ => (HangarHall, 1),
        };
        _cutoff = new(
            _cutoff.At(now),
            preset.useLowPass ? Math.Max(preset.lowPassCutoff, LeastCutoff) : SoundFilter.OpenHz,
            now,
            duration
        );
        _hall = new(_hall.At(now), hall, now, duration);
        _dry = new(_dry.At(now), dry, now, duration);
        // While the reverb fades away, it keeps its length.
        if (hall > 0)
            _filter.HallSeconds = preset.reverbPreset == BgmFxPreset.OwnLevels ? OwnSeconds : HangarSeconds;
        Step();
    }

    public void Step()
    {
        double now = clock.RealTime;
        _filter.LowPassHz = _cutoff.At(now);
        _filter.Hall = _hall.At(now);
        _filter.Dry = _dry.At(now);
    }

    static float Strength(float hundredthsOfDecibel) => MathF.Pow(10, hundredthsOfDecibel / 2000);
}
