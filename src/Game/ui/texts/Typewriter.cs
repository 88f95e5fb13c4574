using Engine;

/// <summary>
/// Shows a text letter by letter, each with a small jump. All go together: players wondered about single letters that
/// were left over a room. It runs in real time, since the game may be paused.
/// </summary>
public sealed class Typewriter : Component
{
    const float LetterSeconds = 0.14f,
        JumpHeight = 18;

    public float lettersPerSecond = 30;

    double _start;
    bool _isLeaving;

    public bool IsRunning { get; private set; }

    /// <summary>How long all letters of the text take to come.</summary>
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
        if (IsRunning && Clock.IsRealOver(_start + (_isLeaving ? LetterSeconds : TypingSeconds)))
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
        float wait = _isLeaving ? 0 : letter / lettersPerSecond,
            come = Math.Clamp((float)(Clock.RealTime - _start - wait) / LetterSeconds, 0, 1);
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
