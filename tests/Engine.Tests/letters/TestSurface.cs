using Engine;

/// <summary>A monitor that nobody looks at.</summary>
public sealed class TestSurface(int width = 1080, int height = 1920) : ISurface
{
    public CanvasFit Fit { get; set; } = new(width, height);
    public int LettersDrawn { get; private set; }
    public int LastLetterY { get; private set; }

    public void SetPages(IReadOnlyList<AtlasPage> pages) { }
    public void SetLetter(int x, int y, int width, int height, ReadOnlySpan<byte> cover) => (LettersDrawn, LastLetterY) = (LettersDrawn + 1, y);
    public void Draw(SpriteList sprites, SpriteList lights, Color dark) { }
}
