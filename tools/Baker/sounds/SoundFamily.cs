/// <summary>One file of content/sounds: sounds that belong together and are equally loud.</summary>
public sealed class SoundFamily
{
    /// <summary>Loudness in decibels. Without it, the sounds are only used by others and get no file.</summary>
    public float? loudness;
    public PlaySettings play = new();
    public Throat voice = new();
    public required Dictionary<string, SoundRecipe> sounds;
}
