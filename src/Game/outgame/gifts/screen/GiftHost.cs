using Engine;

/// <summary>Who sits on the board and brings the gifts of a season, and the light around him.</summary>
public sealed class GiftHost : Component
{
    /// <summary>The id of his season. Empty for whoever brings the gifts of all others.</summary>
    public string of = "";

    /// <summary>The keys of his words, said in turn. {0} is the number of today's gift, {1} his name.</summary>
    public required string[] words;

    /// <summary>The key of his name; null if his words don't tell it.</summary>
    public string? speaker;

    public Color warmth,
        rays;

    public bool Fits(string season) => of.Length == 0 || of == season;

    public string Say(int number)
    {
        Texts texts = Game.Of<Texts>();
        return texts.Format(words[(number - 1) % words.Length], number, speaker is null ? "" : texts.Get(speaker));
    }
}
