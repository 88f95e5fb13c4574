namespace Engine;

enum SoundCommandKind
{
    Change,
    Play,
    Stop,
}

/// <summary>What the game's thread tells the sound thread.</summary>
record struct SoundCommand(SoundCommandKind Kind, SoundSource Source, SoundSettings Settings)
{
    public SoundClip? Clip;
    public SoundData? Data;
    public float Volume;

    /// <summary>The number of the play, by which its source follows it; 0 for a clip that nobody follows.</summary>
    public int Play;
    public double AudioTime,
        Seconds;
}
