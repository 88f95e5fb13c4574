using Engine;

/// <summary>
/// Buttons for what can't be undone need a second press within a few seconds. Only one of them waits for it at a time.
/// </summary>
sealed class TwoPresses(Clock clock)
{
    public const float MetaDangerConfirmTimeoutSeconds = 5;

    string? _armed;
    double _until;

    public void Disarm() => _armed = null;

    /// <param name="text">
    /// The key of its text. While it waits for the second press, ".again" is added to the key.
    /// </param>
    /// <returns>True on the second press.</returns>
    public bool Button(CheatPanel panel, string text)
    {
        // Play stands still behind the panel, so this is real time.
        if (clock.IsRealOver(_until))
            Disarm();
        bool isArmed = _armed == text;
        if (!(isArmed ? panel.Danger(text + ".again") : panel.Button(text)))
            return false;
        _armed = isArmed ? null : text;
        _until = clock.RealTime + MetaDangerConfirmTimeoutSeconds;
        return isArmed;
    }
}
