namespace Audio.SFX;

/// <summary>Whose volume and mute a sound effect follows.</summary>
public enum SfxChannel
{
    SFX = 0,

    /// <summary>Has no place in the world.</summary>
    UI = 1,

    /// <summary>
    /// With the effects, but never dull or in a hall together with the music. Has no place in the world.
    /// </summary>
    SFX_NoBgmFxMirror = 2,
}
