using Engine;
using Microsoft.Extensions.Time.Testing;

/// <summary>A device that asks for a step of sound in each step, until it skips some.</summary>
sealed class TestSpeaker : Component
{
    readonly FakeTimeProvider _time = new(DateTimeOffset.MinValue);

    public TestSpeaker() => Mixer = new(_time, isSilent: true);

    public SoundMixer Mixer { get; }

    public void Skip(double seconds) => Mixer.Fill(new float[(int)(seconds * SoundMixer.Rate) * 2]);

    protected override void Created() => Object.StaysOnLoad = true;

    protected override void Update()
    {
        _time.SetUtcNow(_time.Start.AddSeconds(Clock.RealTime));
        Skip(Clock.StepSeconds);
    }
}
