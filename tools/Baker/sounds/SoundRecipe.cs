public sealed class SoundRecipe
{
    public required Layer[] layers;

    /// <summary>Seconds until the room around it is silent, and how much of that room is heard.</summary>
    public float room,
        wet = 0.25f;
    public bool backwards;

    /// <summary>Decibels above the family.</summary>
    public float louder;
    public PlaySettings? play;
}
