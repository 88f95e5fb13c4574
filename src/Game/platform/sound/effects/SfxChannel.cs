namespace Audio.SFX;

/// <summary>Decides which volume and mute a sound effect follows.</summary>
public enum SfxChannel
{
    SFX = 0,

    /// <summary>Has no place in the world.</summary>
    UI = 1,

    /// <summary>
    /// Has the volume of the effects, but not the filters that they share with the music. Has no place in the world.
    /// </summary>
    SFX_NoBgmFxMirror = 2,
}
