using Engine;

/// <summary>The frames and stars of a hero's card, by his grade.</summary>
[Folder("screens/heroes/frames")]
public sealed class CharacterCardFrameSpriteSet : ContentRecord
{
    public const string ResourceName = "card-frames";

    public required CardFrame normalFrame,
        epicFrame,
        legendFrame,
        mythFrame;

    /// <summary>The frames of a hero who isn't won yet, and of one who could be won now.</summary>
    public required CardFrame shadow,
        ready;

    /// <summary>The colours of the stars, from one star to five.</summary>
    public required List<Color> stars;
}

/// <summary>The frame behind a hero's head, and the ledge in front of him.</summary>
public sealed class CardFrame
{
    public required Picture frame,
        front;
}
