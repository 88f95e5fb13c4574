namespace Engine;

/// <summary>What a game is seen on: a window, or nothing at all in a test.</summary>
public interface ISurface
{
    CanvasFit Fit { get; }

    /// <summary>Makes room for that many pages and forgets all that there were.</summary>
    void MakePages(int count);

    /// <summary>Red, green, blue and alpha, with alpha multiplied in; rows of <see cref="PageSize"/> pixels.</summary>
    void SetPage(int page, int height, ReadOnlySpan<byte> pixels);

    /// <summary>One byte a pixel: how much of it the letter covers.</summary>
    void SetLetter(int x, int y, int width, int height, ReadOnlySpan<byte> cover);

    /// <summary>Draws one picture, back to front. Lights add up over the colour of the dark and count for sprites that are `Lit`.</summary>
    void Draw(SpriteList sprites, SpriteList lights, Color dark);

    const int PageSize = 2048, LetterSheetSize = 4096;
}
