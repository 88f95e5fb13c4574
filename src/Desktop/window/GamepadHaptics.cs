/*
 * Turns haptic requests into SDL rumble. Play looks up a length and amplitude by type,
 * PlayContinuous takes them from its caller, and both end in Shake. Shake asks SDL for the
 * connected pads anew each time, so no list of pads is kept here.
 */
using SDL;
using static SDL.SDL3;

/// <summary>Shakes every game pad that can do it. A desktop has nothing else that would.</summary>
sealed unsafe class GamepadHaptics : IHapticProvider
{
    const float Strength = 0.5f;

    /// <summary>
    /// True even with no pad plugged in, since Shake then simply does nothing.
    /// </summary>
    public bool IsSupported => true;

    public void Play(HapticType type)
    {
        (uint milliseconds, int amplitude) = type switch
        {
            HapticType.Selection => (20u, 90),
            HapticType.Medium => (45u, 180),
            HapticType.Heavy => (70u, 255),
            HapticType.Success => (30u, 180),
            HapticType.Warning => (50u, 200),
            HapticType.Error => (80u, 220),
            HapticType.UIPopupSmall => (35u, 140),
            HapticType.UIPopupLarge => (60u, 200),
            HapticType.UIToggle => (25u, 120),
            HapticType.UISelectionChange => (20u, 100),
            HapticType.HitLight => (35u, 160),
            HapticType.HitHeavy => (65u, 230),
            HapticType.SkillCharge => (20u, 80),
            HapticType.SkillRelease => (60u, 220),
            HapticType.LootReward => (40u, 150),
            HapticType.BossAlert => (100u, 220),
            HapticType.DoubleTap => (40u, 160),
            HapticType.TripleTap => (60u, 160),
            HapticType.Rise => (90u, 220),
            HapticType.Pulse => (200u, 180),
            HapticType.ContinuousSoft => (120u, 120),
            HapticType.ContinuousRigid => (120u, 220),
            _ => (30u, 120),
        };
        // The table counts amplitude up to 255. Heavy, at 255, gives 1 * 0.5, which Shake turns
        // into a force of 32767.
        Shake(amplitude / 255f * Strength, milliseconds);
    }

    public void PlayContinuous(float durationSeconds, float intensity, float sharpness) =>
        Shake(Math.Clamp(intensity, 0, 1) * Strength, (uint)(Math.Max(0, durationSeconds) * 1000));

    /// <summary>
    /// A new rumble replaces the one that runs, so zero force ends it early.
    /// </summary>
    public void Stop() => Shake(0, 0);

    /// <summary>A gamepad that can't shake stays still, which is no error.</summary>
    static void Shake(float strength, uint milliseconds)
    {
        using SDLArray<SDL_JoystickID>? pads = SDL_GetGamepads();
        // Strength has to lie between 0 and 1 to fit a ushort.
        ushort force = (ushort)(strength * ushort.MaxValue);
        // A null list ends the loop at once, because a comparison with null is false.
        for (int i = 0; i < pads?.Count; i++)
            SDL_RumbleGamepad(SDL_GetGamepadFromID(pads[i]), force, force, milliseconds);
    }
}
