using Engine;

/// <summary>
/// Lets the device vibrate, unless the player has switched that off. A new vibration ends the one before.
/// </summary>
public static class HapticManager
{
    static Choice Chosen =>
        Game.Own(static () => new Choice(Game.Find<IHapticProvider>() ?? new FallbackHapticProvider()));

    static bool IsAllowed => Chosen.IsEnabled && SaveLoadDataManager.Instance.Local.isVibrationOn;

    /// <summary>Chooses the provider now instead of with the first vibration.</summary>
    public static void Initialize() => _ = Chosen;

    /// <summary>Counts for this session only. The player's own switch is in the save.</summary>
    public static void SetEnabled(bool enabled) => Chosen.IsEnabled = enabled;

    public static void Play(HapticType type)
    {
        if (!IsAllowed)
            return;
        Stop();
        Chosen.Provider.Play(type);
    }

    public static void PlayContinuous(float durationSeconds, float intensity, float sharpness)
    {
        if (!IsAllowed)
            return;
        Stop();
        Chosen.Provider.PlayContinuous(durationSeconds, intensity, sharpness);
    }

    public static void Stop() => Chosen.Provider.Stop();

    sealed class Choice(IHapticProvider provider)
    {
        public IHapticProvider Provider => provider;
        public bool IsEnabled = true;
    }
}
