namespace Engine;

/// <summary>What a game is seen on: a window, or nothing at all in a test.</summary>
public interface ISurface
{
    CanvasFit Fit { get; }

    /// <summary>The letters have the last four of the 256 pages that a sprite can name.</summary>
    const int LetterPages = 4, FirstLetterPage = 256 - LetterPages;

    /// <summary>Puts pixels like those of an <see cref="AtlasPage"/> on a page of letters.</summary>
    void SetLetter(int page, int x, int y, int width, int height, ReadOnlySpan<byte> pixels);

    /// <summary>Draws one picture, back to front. Lights add up over the colour of the dark and count for sprites that are `Lit`.</summary>
    /// <param name="beyond">Where there is no sprite.</param>
    void Draw(SpriteList sprites, SpriteList lights, Color dark, Color beyond);
}
