using Engine;

/// <summary>The colours and signs of the tags on a board.</summary>
[Folder("blessings/board")]
public sealed class TagColorMapping : ContentRecord
{
    public required List<TagColorPair> tagColors;

    /// <summary>The frame of a slot that is in no complete line.</summary>
    public Color noneBingoColor = Color.White;

    /// <summary>The signs of the tags, in the order of their numbers.</summary>
    public required List<Picture> tagImages;

    public Color GetColorByTag(BlessTag tag)
    {
        foreach (TagColorPair pair in tagColors)
            if (pair.tag == tag)
                return pair.color;
        return default;
    }
}

public sealed class TagColorPair
{
    public BlessTag tag;
    public Color color;
}
