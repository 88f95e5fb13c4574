/// <summary>One source of a sound with all that happens to it on its way.</summary>
public sealed class Layer
{
    /// <summary>One of the names in <see cref="Sources"/>.</summary>
    public string? make;

    /// <summary>The name of another sound, which takes the place of a source of its own.</summary>
    public string? use;

    public Curve? pitch;
    public float gain = 1;
    public float at,
        attack = 0.002f,
        hold,
        fade = 0.1f;

    /// <summary>
    /// For instruments: the level that is kept while a note is held, and the seconds in which it ends after that.
    /// </summary>
    public float sustain,
        release;

    /// <summary>Half tones up, and half tones between three copies of it.</summary>
    public float shift,
        detune;
    public float vibrato,
        vibratoRate = 5.5f;
    public float shake;
    public Curve? shakeRate;

    /// <summary>A second sine, this many times as high, bends the first by this much: bells, brass and rays.</summary>
    public float ratio = 1;
    public Curve? bite;

    /// <summary>What a voice says, such as "a o". "own" is the vowel of whoever speaks.</summary>
    public string vowels = "a";

    public Curve? low,
        high,
        band;
    public float narrow = 0.8f;
    public float drive;
    public bool backwards;

    /// <summary>
    /// Repeats: how many, after how many seconds, half tones higher and how loud each time, and how far from exact. The
    /// first one begins exactly at its time, but its pitch is loose, too.
    /// </summary>
    public int times = 1;
    public float every = 0.1f,
        step,
        less = 1,
        loose;
}
