using Engine;

/// <summary>A device that asks for a step of sound in each step, until it skips some.</summary>
sealed class TestSpeaker : Component
{
    readonly Time _time;

    public TestSpeaker() => Mixer = new(_time = new Time(), isSilent: true);

    public SoundMixer Mixer { get; }

    public void Skip(double seconds) => Mixer.Fill(new float[(int)(seconds * SoundMixer.Rate) * 2]);

    protected override void Created() => Object.StaysOnLoad = true;

    protected override void Update()
    {
        _time.Seconds = Clock.RealTime;
        Skip(Clock.StepSeconds);
    }

    sealed class Time : TimeProvider
    {
        public double Seconds;
        public override long TimestampFrequency => 1_000_000;

        public override long GetTimestamp() => (long)(Seconds * 1e6);
    }
}
