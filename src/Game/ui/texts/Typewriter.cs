using Engine;

/// <summary>
/// Shows a text letter by letter, each with a small jump, and hides it in the same way. It runs in real time, since the
/// game may be paused.
/// </summary>
public sealed class Typewriter : Component
{
    const float LetterSeconds = 0.14f,
        JumpHeight = 18;

    public float lettersPerSecond = 30;

    double _start;
    bool _isLeaving;

    public bool IsRunning { get; private set; }

    /// <summary>How long all letters of the text take to come, or to go.</summary>
    public float TypingSeconds => Text.LetterCount / lettersPerSecond + LetterSeconds;

    Text Text => field ??= Object.Need<Text>();

    public void ShowText(string text)
    {
        Text.Value = text;
        Begin(isLeaving: false);
    }

    public void StartDisappearingText() => Begin(isLeaving: true);

    /// <summary>Shows or hides all letters at once.</summary>
    public void SkipTypewriter()
    {
        IsRunning = false;
        Text.Motion = _isLeaving ? Gone : null;
    }

    protected override void Update()
    {
        if (IsRunning && Clock.IsRealOver(_start + TypingSeconds))
            SkipTypewriter();
    }

    protected override void Disabled()
    {
        IsRunning = false;
        Text.Motion = null;
    }

    void Begin(bool isLeaving)
    {
        _start = Clock.RealTime;
        _isLeaving = isLeaving;
        IsRunning = true;
        Text.Motion = PoseOf;
    }

    LetterPose PoseOf(int letter)
    {
        float come = Math.Clamp((float)(Clock.RealTime - _start - letter / lettersPerSecond) / LetterSeconds, 0, 1);
        float seen = _isLeaving ? 1 - come : come;
        return new()
        {
            Alpha = seen,
            Scale = 0.5f + 0.5f * seen,
            Shift = new(0, MathF.Sin(seen * MathF.PI) * JumpHeight),
        };
    }

    static LetterPose Gone(int letter) => new() { Alpha = 0 };
}
