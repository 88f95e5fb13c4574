namespace Audio.BGM;

/// <summary>
/// A value on its way from one number to another, in real time: it also moves while the game is paused.
/// </summary>
readonly record struct Fade(float From, float To, double Start, float Seconds)
{
    public static Fade Still(float value) => new(value, value, 0, 0);

    public float At(double now) => IsOver(now) ? To : From + (To - From) * (float)((now - Start) / Seconds);

    /// <summary>
    /// Sums of seconds can differ in their last digits. That mustn't make a fade last one step longer.
    /// </summary>
    public bool IsOver(double now) => now >= Start + Seconds - 1e-7;
}
