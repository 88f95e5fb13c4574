using Engine;

/// <summary>Who sits on the board and brings the gifts of a season, and the light around him.</summary>
public sealed class GiftHost : Component
{
    /// <summary>The id of his season. Empty for whoever brings the gifts of all others.</summary>
    public string of = "";

    /// <summary>The key of his words for today's gift. {0} is its number, {1} his name.</summary>
    public string words = "gift.words";

    /// <summary>The key of his name; null if his words don't tell it.</summary>
    public string? speaker;

    public Color warmth,
        rays;

    public bool Fits(string season) => of.Length == 0 || of == season;

    public string Say(int number)
    {
        Texts texts = Game.Of<Texts>();
        return texts.Format(words, number, speaker is null ? "" : texts.Get(speaker));
    }
}
