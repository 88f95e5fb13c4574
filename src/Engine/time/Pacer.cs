namespace Engine;

/// <summary>
/// Cuts the time between two pictures into steps. After a hitch at most 12 are made up for, or the next picture would
/// be late again.
/// </summary>
public sealed class Pacer
{
    const int MostSteps = 12;

    /// <summary>
    /// How many steps the first scene needs until there is something to see. They are made at once, so that nobody
    /// waits for them.
    /// </summary>
    const int StepsToFirstScene = 6;

    double _end = double.NaN;

    /// <summary>Wall-clock seconds at which the step that is being made ends: earlier presses belong to it.</summary>
    public double StepEnd { get; private set; }

    /// <summary>Call it until it says no: each yes is one step to make.</summary>
    public bool Next(double now)
    {
        if (double.IsNaN(_end))
            _end = now - StepsToFirstScene / (double)Clock.StepsPerSecond;
        _end = Math.Max(_end, now - MostSteps / (double)Clock.StepsPerSecond);
        double next = _end + 1.0 / Clock.StepsPerSecond;
        if (next > now)
            return false;
        _end = next;
        StepEnd = next;
        return true;
    }
}
