namespace Engine;

/// <summary>What a game is seen on: a window, or nothing at all in a test.</summary>
public interface ISurface
{
    CanvasFit Fit { get; }

    /// <summary>The pages that sprites name by their place in the list. Replaces all that there were.</summary>
    void SetPages(IReadOnlyList<AtlasPage> pages);

    /// <summary>One byte a pixel: how much of it the letter covers.</summary>
    void SetLetter(int x, int y, int width, int height, ReadOnlySpan<byte> cover);

    /// <summary>Draws one picture, back to front. Lights add up over the colour of the dark and count for sprites that are `Lit`.</summary>
    void Draw(SpriteList sprites, SpriteList lights, Color dark);

    const int LetterSheetSize = 4096;
}
