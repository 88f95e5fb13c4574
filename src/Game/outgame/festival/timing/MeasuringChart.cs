using Engine;

/// <summary>
/// The chart by which a player's timing is measured: a silent song of one beat a second, with a note for each press.
/// </summary>
static class MeasuringChart
{
    const int Rate = 22050,
        TravelBeats = 4,
        ClosingBeats = 2;

    public static MoonCollectRhythmChart Make(MoonCollectCalibrationTrial trial)
    {
        int beats = trial.HitBeat(trial.Expected - 1) + 1 + ClosingBeats;
        return new()
        {
            travelBeats = TravelBeats,
            approximateBpm = 60,
            song = SoundClip.FromSamples("보정 메트로놈 60 BPM", new float[beats * Rate], rate: Rate),
            beatTimes =
            [
                .. Enumerable
                    .Range(0, beats)
                    .Select(beat => (float)(beat * MoonCollectCalibrationTrial.BeatIntervalSeconds)),
            ],
            notes =
            [
                .. Enumerable
                    .Range(0, trial.Expected)
                    .Select(note => new MoonCollectNote
                    {
                        direction = MoonCollectDirection.Left,
                        hitBeat = trial.HitBeat(note),
                    }),
            ],
        };
    }
}
