/// <summary>The body that a voice comes from. Pitches of its layers are multiples of its own.</summary>
public sealed class Throat
{
    public float pitch = 150;

    /// <summary>1 is a grown man, 2 somebody twice as large.</summary>
    public float size = 1;
    public float breath = 0.1f,
        rough;

    /// <summary>The vowel that this throat shouts, wherever a layer says "own".</summary>
    public string vowel = "a";
}
