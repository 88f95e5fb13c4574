using Engine;

namespace Audio.BGM;

/// <summary>
/// One low-pass and one hall for any number of sources, moved together from preset to preset. All go through the same
/// filter, so a new source sounds like the others and one that ends leaves nothing behind.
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

    /// <summary>The low-pass as it is at this moment, in the midst of a change too.</summary>
    public float LowPassHz => _filter.LowPassHz;
    public float Hall => _filter.Hall;

    /// <summary>Counts from the next sound that it plays.</summary>
    public void RegisterSource(SoundSource source) => source.Filter = _filter;

    /// <param name="duration">Seconds; below 0, as long as the preset says.</param>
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
        // A hall that fades away keeps its length.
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
