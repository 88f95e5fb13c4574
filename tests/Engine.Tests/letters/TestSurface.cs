using Engine;

/// <summary>A monitor that nobody looks at.</summary>
public sealed class TestSurface(int width = 1080, int height = 1920) : ISurface
{
    public CanvasFit Fit { get; set; } = new(width, height);
    public int LettersDrawn { get; private set; }
    public HashSet<int> LetterPages { get; } = [];

    /// <summary>How many times a page was emptied, so that letters begin on it anew.</summary>
    public int PagesEmptied { get; private set; }

    public void Empty(int page) => PagesEmptied++;

    public void SetPixels(int page, int x, int y, int width, int height, ReadOnlySpan<byte> pixels)
    {
        LettersDrawn++;
        LetterPages.Add(page);
    }
}
