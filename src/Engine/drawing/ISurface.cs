namespace Engine;

/// <summary>What a game is seen on: a window, or nothing at all in a test.</summary>
public interface ISurface
{
    CanvasFit Fit { get; }

    /// <summary>Pixels along each side of a page.</summary>
    const int PageSize = 2048;

    /// <summary>
    /// Of the 256 pages that a sprite can name, the last are filled while the game plays: one with pictures, then those
    /// of the letters. Those are small, so that few letters need little memory.
    /// </summary>
    const int LetterPages = 32,
        LetterPageWidth = 512,
        LetterPageHeight = 1024,
        FilledPages = LetterPages + 1,
        FirstFilledPage = 256 - FilledPages,
        ReceivedPage = FirstFilledPage,
        FirstLetterPage = ReceivedPage + 1;

    /// <summary>Takes all off one of the last pages: a game before this one may have filled it.</summary>
    void Empty(int page);

    /// <summary>Puts pixels like those of <see cref="PicturePixels"/> on one of the last pages.</summary>
    void SetPixels(int page, int x, int y, int width, int height, ReadOnlySpan<byte> pixels);
}
